import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

/** Stands in the place of a file or a list. With `onRetry` it tells of a failure. */
export function CenteredNotice({ text, onRetry }: { text: string; onRetry?: () => void }) {
  const { t } = useI18n();
  const { mutedForeground: color } = useMobileTokens();
  return (
    <View style={styles.center}>
      <Text role={onRetry ? "alert" : "status"} style={[styles.text, { color }]}>
        {text}
      </Text>
      {onRetry ? (
        <NativeActionButton
          label={t("Try again")}
          prominence="secondary"
          fill={false}
          style={styles.button}
          onPress={onRetry}
        />
      ) : null}
    </View>
  );
}

export function CenteredSpinner({ label }: { label: string }) {
  const { mutedForeground } = useMobileTokens();
  return (
    <View style={styles.center}>
      <ActivityIndicator aria-label={label} color={mutedForeground} />
    </View>
  );
}

const styles = StyleSheet.create({
  center: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 16, padding: 24 },
  text: { ...typeScale.secondary, textAlign: "center" },
  button: { alignSelf: "center" },
});
