import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { MenuView } from "#platform/controls/menu.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import type { ThreadComposerProps } from "./types.ts";

type AttachButtonProps = Pick<ThreadComposerProps, "attachActions" | "attachFrom" | "styles">;

export function AttachButton({ attachActions, attachFrom, styles: look }: AttachButtonProps) {
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  const appearance = useResolvedAppearance();
  return (
    <MenuView
      actions={attachActions}
      colorScheme={appearance}
      onPressAction={({ nativeEvent }) => attachFrom(nativeEvent.event)}
    >
      {/* The menu takes the press. A button in its place would keep it for itself. */}
      <View
        accessible
        accessibilityRole="button"
        accessibilityLabel={t("Attach file")}
        tabIndex={0}
        style={[styles.circle, look.composerFill]}
      >
        <View style={look.circleButton}>
          <NativeSymbol ios="plus" android="add" size={24} color={foreground} />
        </View>
      </View>
    </MenuView>
  );
}

const styles = StyleSheet.create({ circle: { width: 44, height: 44, borderRadius: 22 } });
