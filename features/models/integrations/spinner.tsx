import { ActivityIndicator, StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";

/** Stands in for one list of a page while the rest of the page can be used. */
export function Spinner({ label }: { label?: string }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  return (
    <ActivityIndicator
      aria-label={label ?? t("Loading…")}
      color={mutedForeground}
      style={styles.spinner}
    />
  );
}

const styles = StyleSheet.create({ spinner: { padding: 16 } });
