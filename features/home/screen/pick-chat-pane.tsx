import { Text } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";

/** Beside the inbox, while no chat is open. */
export function PickChatPane() {
  const { t } = useI18n();
  const styles = useThemedStyles(createHomeStyles);
  return (
    <SafeAreaView style={[styles.screen, styles.centered]}>
      <Text style={styles.emptyPane}>{t("Pick a chat")}</Text>
    </SafeAreaView>
  );
}
