import { Pressable, StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { deviceLocale } from "#platform/device/locale.ts";
import { FittingLine } from "#platform/look/fitting-line.tsx";
import { hasHeaderBack } from "#platform/look/header-back.ts";
import { headerEdge, titleBetweenButtons } from "#platform/look/header-edge.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { HEADER_TITLE_MAX_FONT_SCALE } from "../controls/header-metrics.ts";
import { SheetCloseButton } from "../controls/sheet-close-button.tsx";
import { NativeSymbol } from "../controls/symbol.tsx";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight, typeScale } from "../theme/tokens.ts";
import { leaveScreen } from "./leave-screen.ts";

/** What screens that make or set up one thing have in common. `trailingHeaderOptions` can follow. */
const formHeader = {
  headerBackVisible: false,
  headerTitleAlign: "center" as const,
  ...titleBetweenButtons,
  headerTitle: FormTitle,
  // Without an action of the screen's own, a long title would run out of the window.
  headerRight: () => <View style={styles.edge} />,
};

/** A "Cancel" in the place of the way back. */
export const cancelHeaderOptions = (label: string, onPress: () => void) => ({
  ...formHeader,
  headerLeft: () => <HeaderTextButton label={label} onPress={onPress} />,
});

interface FormHeaderActions {
  onClose: () => void;
  /** From a later step of the form to the one before. */
  onBack?: (() => void) | undefined;
}

/** For a form of several steps. */
export const formHeaderOptions = ({ onClose, onBack }: FormHeaderActions) => ({
  ...formHeader,
  headerLeft: () =>
    onBack ? (
      <WayBack onPress={onBack} />
    ) : (
      <View style={styles.close}>
        <SheetCloseButton onPress={onClose} />
      </View>
    ),
});

/** The names of things to make are long in some languages. */
function FormTitle({ children }: { children?: string }) {
  const { foreground } = useMobileTokens();
  return (
    <FittingLine
      role="heading"
      maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE}
      style={[styles.title, { color: foreground }]}
    >
      {children}
    </FittingLine>
  );
}

/** The action that a screen is for, such as "Save". */
export const trailingHeaderOptions = (label: string, onPress: () => void, disabled = false) => ({
  headerRight: () => (
    <HeaderTextButton label={label} onPress={onPress} disabled={disabled} isTrailing />
  ),
});

interface HeaderTextButtonProps {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  isTrailing?: boolean;
}

function HeaderTextButton({ label, onPress, disabled, isTrailing }: HeaderTextButtonProps) {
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
      style={[styles.button, isTrailing ? styles.trailing : styles.leading, disabled && styles.off]}
    >
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={HEADER_TITLE_MAX_FONT_SCALE}
        style={[typeScale.body, isTrailing && styles.emphasis, { color: foreground }]}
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

/** Between a button and the window's edge, for the ring of the focus. */
const ringRoom = headerEdge / 4;

const styles = StyleSheet.create({
  edge: { width: 2 * headerEdge }, // the title may reach into it
  close: { marginStart: headerEdge, marginEnd: 20 },
  title: { ...typeScale.cardTitle, fontWeight: fontWeight.semibold, textAlign: "center" },
  button: { paddingVertical: 8, backgroundColor: "transparent" },
  leading: {
    marginStart: ringRoom,
    paddingStart: headerEdge - ringRoom,
    paddingEnd: 20,
    marginEnd: 4,
  },
  trailing: { paddingStart: 20, paddingEnd: headerEdge - ringRoom, marginEnd: ringRoom },
  off: { opacity: 0.4 },
  emphasis: { fontWeight: fontWeight.semibold },
  back: { marginStart: headerEdge, marginEnd: 8 },
});
