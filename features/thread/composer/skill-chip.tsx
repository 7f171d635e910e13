/*
 * Shows the chosen skill as a pill with its name and a button that takes it away. The visible name
 * has its hidden characters made visible, while the label of the remove button gets the name as it
 * is. Removal itself is left to the caller.
 */
import { StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type Colors, useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { RemoveChipButton } from "./remove-chip-button.tsx";

/** The skill that the message will be sent with. */
export function SkillChip({ name, onRemove }: { name: string; onRemove: () => void }) {
  const { t } = useI18n();
  const { mutedForeground: color } = useMobileTokens();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.chip}>
      <NativeSymbol ios="cube" android="cube-outline" size={14} color={color} />
      <Text numberOfLines={1} style={styles.name}>
        {showHiddenCharacters(name)}
      </Text>
      <RemoveChipButton label={t("Remove skill {name}", { name })} onPress={onRemove} />
    </View>
  );
}

/**
 * The height of 28 and the margins of 8 above and below add up to 44. The chip takes at most half
 * the width of its parent, and the name shrinks to one cut line, so that a long one doesn't push
 * the remove button out.
 */
const createStyles = (native: Colors) =>
  StyleSheet.create({
    chip: {
      flexShrink: 1,
      maxWidth: "50%",
      height: 28,
      marginVertical: 8,
      marginStart: 10,
      paddingHorizontal: 8,
      flexDirection: "row",
      alignItems: "center",
      gap: 6,
      borderRadius: 14,
      backgroundColor: native.fillPressed,
    },
    name: { ...typeScale.caption, flexShrink: 1, color: native.label },
  });
