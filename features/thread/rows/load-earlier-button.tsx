import { ActivityIndicator, Pressable, StyleSheet, Text } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { ariaState } from "#ui/controls/aria-state.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

export interface LoadEarlierButtonProps {
  loading: boolean;
  onPress: () => void;
}

/** At the oldest end of what is loaded. */
export function LoadEarlierButton({ loading, onPress }: LoadEarlierButtonProps) {
  const { mutedForeground: color } = useMobileTokens();
  const { t } = useI18n();
  const state = { disabled: loading, busy: loading };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={state}
      {...ariaState("button", state)}
      disabled={loading}
      onPress={onPress}
      style={styles.button}
    >
      {loading ? (
        <ActivityIndicator size="small" color={color} accessibilityLabel={t("Loading…")} />
      ) : null}
      <Text selectable={false} style={[styles.text, { color }]}>
        {t("Load earlier messages")}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 44,
    flexDirection: "row",
    alignSelf: "center",
    alignItems: "center",
    gap: 8,
    paddingHorizontal: 16,
    borderRadius: 22,
  },
  text: { fontSize: 13, lineHeight: 18 },
});
