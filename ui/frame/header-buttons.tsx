import { Pressable, StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { hasHeaderBack } from "#platform/look/header-back.ts";
import { headerEdge, titleBetweenButtons } from "#platform/look/header-edge.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { HEADER_TITLE_MAX_FONT_SCALE } from "../controls/header-metrics.ts";
import { SheetCloseButton } from "../controls/sheet-close-button.tsx";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight, typeScale } from "../theme/tokens.ts";
import { leaveScreen } from "./leave-screen.ts";

interface FormHeaderActions {
  onClose: () => void;
  /** From a later step of the form to the one before. */
  onBack?: (() => void) | undefined;
}

/** For a screen that makes or sets up one thing. `trailingHeaderOptions` can follow. */
export const formHeaderOptions = ({ onClose, onBack }: FormHeaderActions) => ({
  headerBackVisible: false,
  headerTitleAlign: "center" as const,
  ...titleBetweenButtons,
  headerTitle: FormTitle,
  headerLeft: () =>
    onBack ? (
      <WayBack onPress={onBack} />
    ) : (
      <View style={styles.side}>
        <SheetCloseButton onPress={onClose} />
      </View>
    ),
  // Without an action of the screen's own, a long title would run out of the window.
  headerRight: () => <View style={styles.side} />,
});

/** The names of things to make are long in some languages. */
function FormTitle({ children }: { children?: string }) {
  const { foreground } = useMobileTokens();
  return (
    <Text
      role="heading"
      numberOfLines={2}
      maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE}
      style={[styles.title, { color: foreground }]}
    >
      {children}
    </Text>
  );
}

/** The action that a screen is for, such as "Save". */
export const trailingHeaderOptions = (label: string, onPress: () => void, disabled = false) => ({
  headerRight: () => <HeaderTextButton label={label} onPress={onPress} disabled={disabled} />,
});

interface HeaderTextButtonProps {
  label: string;
  onPress: () => void;
  disabled: boolean;
}

function HeaderTextButton({ label, onPress, disabled }: HeaderTextButtonProps) {
  const { foreground } = useMobileTokens();
  return (
    <Pressable
      {...textPressLook}
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={[styles.button, disabled && styles.off]}
    >
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE}
        style={[styles.label, { color: foreground }]}
      >
        {label}
      </Text>
    </Pressable>
  );
}

interface HeaderBackProps {
  label: string;
  onPress: () => void;
}

/** Looks like the stack's own way back, for screens whose way back leads elsewhere. */
export function HeaderBack({ label, onPress }: HeaderBackProps) {
  return (
    <Pressable
      {...textPressLook}
      role="button"
      aria-label={label}
      hitSlop={10}
      onPress={onPress}
      style={styles.back}
    >
      <NativeSymbol
        ios="chevron.left"
        android={deviceLocale.isRightToLeft() ? "arrow-forward" : "arrow-back"}
        size={24}
      />
    </Pressable>
  );
}

const WayBack = ({ onPress }: { onPress: () => void }) => (
  <HeaderBack label={useI18n().t("Back")} onPress={onPress} />
);

/** Phones have a way back of their own. */
export const wayBackBy = (leave: () => void) =>
  hasHeaderBack
    ? {}
    : {
        headerLeft: ({ canGoBack }: { canGoBack?: boolean }) =>
          canGoBack ? <WayBack onPress={leave} /> : null,
      };

/** The way back of all screens that don't say otherwise. */
export const wayBackOptions = wayBackBy(leaveScreen);

const styles = StyleSheet.create({
  side: { minWidth: 30, marginHorizontal: headerEdge },
  title: { ...typeScale.cardTitle, fontWeight: fontWeight.semibold, textAlign: "center" },
  button: {
    paddingVertical: 8,
    paddingStart: 20,
    paddingEnd: headerEdge,
    backgroundColor: "transparent",
  },
  off: { opacity: 0.4 },
  label: { ...typeScale.body, fontWeight: fontWeight.semibold },
  back: { marginStart: headerEdge, marginEnd: 8 },
});
