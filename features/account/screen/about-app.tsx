/*
 * Draws the app's mark and, below it, up to two muted lines: the installed version and the origin
 * of the running code. Screen readers skip the mark and get the lines as one summary, joined with
 * ". ".
 */
import { Image, StyleSheet, Text, View } from "react-native";
import favicon from "#assets/favicon.png";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { formatUpdateLabel, getAppVersionInfo } from "./app-version.ts";

export function AppMark() {
  return (
    <View aria-hidden style={styles.centred}>
      <Image source={favicon} style={styles.mark} />
    </View>
  );
}

/** The app's mark and which version of it runs. */
export function AboutApp() {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const { nativeLabel, update } = getAppVersionInfo();
  // The native label is null when neither a version nor a build is known, and its line is then
  // left out. The update label is a string in every case.
  const lines = [nativeLabel, formatUpdateLabel(update, t)].filter((line) => line !== null);
  return (
    <View style={styles.about}>
      <AppMark />
      <View accessible role="summary" aria-label={lines.join(". ")} style={styles.centred}>
        {lines.map((line) => (
          <Text key={line} style={[typeScale.footnote, { color: mutedForeground }]}>
            {line}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  about: { gap: 10, paddingVertical: 8 },
  centred: { alignItems: "center" },
  mark: { width: 56, height: 56, borderRadius: 14 },
});
