import type { ReactElement, ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { filledLook } from "#platform/look/page-look.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { NativeActionButton, type NativeActionButtonProps } from "#ui/controls/button.tsx";
import { SettingsRow, type SettingsRowProps } from "#ui/settings/settings-row.tsx";
import { type Colors, useThemedStyles } from "#ui/theme/appearance.ts";

export const ROW_ICON_SIZE = 32;

interface ListRowProps extends SettingsRowProps {
  /** Stands beside the row and not inside it, so that each can be pressed and focused by itself. */
  button?: ReactElement | null | undefined;
}

/** An app, a plugin, a server or a skill: its icon, its name and a line about it, all from outside. */
export function ListRow({ button, style, ...row }: ListRowProps) {
  const styles = useThemedStyles(createStyles);
  const title = showHiddenCharacters(row.title);
  return (
    <View style={[styles.line, style]}>
      <SettingsRow
        titleLines={1}
        detailLines={1}
        accessibilityLabel={row.onPress ? title : undefined}
        {...row}
        title={title}
        detail={showHiddenCharacters(row.detail ?? "")}
        style={[styles.row, button ? styles.beforeButton : null]}
      />
      {button ? <View style={styles.button}>{button}</View> : null}
    </View>
  );
}

/** Gives a symbol the shape of the logos in other rows. */
export function SymbolSquare({ children }: { children: ReactNode }) {
  return <View style={useThemedStyles(createStyles).square}>{children}</View>;
}

/** The small button of a row or a heading. */
export function RowButton({ prominence = "secondary", style, ...button }: NativeActionButtonProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <NativeActionButton
      {...button}
      {...filledLook}
      prominence={prominence}
      size="compact"
      fill={false}
      style={[styles.pill, prominence === "secondary" && styles.filled, style]}
    />
  );
}

const createStyles = (native: Colors) =>
  StyleSheet.create({
    line: { flexGrow: 1, flexDirection: "row" },
    row: { flex: 1, minWidth: 0 },
    beforeButton: { paddingEnd: 8 },
    button: { justifyContent: "center", paddingEnd: 12 },
    square: {
      width: ROW_ICON_SIZE,
      height: ROW_ICON_SIZE,
      alignItems: "center",
      justifyContent: "center",
      borderRadius: 10,
      backgroundColor: native.fillPressed,
    },
    pill: {
      alignSelf: "center",
      minWidth: 60,
      minHeight: 32,
      paddingHorizontal: 12,
      borderRadius: 16,
    },
    filled: { borderWidth: 0, backgroundColor: native.fillPressed },
  });
