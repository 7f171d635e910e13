import { StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { GlassIconButton } from "#ui/controls/glass.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

interface FileBarProps {
  name: string;
  closeLabel: string;
  onShare: () => void;
  onClose: () => void;
}

export const FILE_BAR_HEIGHT = 54;

/** Above a file that fills the screen. */
export function FileBar({ name, closeLabel, onShare, onClose }: FileBarProps) {
  const { t } = useI18n();
  const { border, foreground, secondary } = useMobileTokens();
  const look = { iconSize: 18, color: foreground, fallbackStyle: { backgroundColor: secondary } };
  return (
    <View style={[styles.bar, { borderColor: border }]}>
      <Text role="heading" numberOfLines={1} style={[styles.name, { color: foreground }]}>
        {showHiddenCharacters(name)}
      </Text>
      <GlassIconButton
        {...look}
        accessibilityLabel={t("Share {name}", { name })}
        android="share-social-outline"
        onPress={onShare}
      />
      <GlassIconButton
        {...look}
        accessibilityLabel={closeLabel}
        android="close"
        onPress={onClose}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: FILE_BAR_HEIGHT,
    paddingHorizontal: 16,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
    borderBottomWidth: 1,
  },
  name: { ...typeScale.secondary, flex: 1, fontWeight: fontWeight.medium },
});
