import { Component, type ReactNode } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { splash } from "#platform/runtime/splash.ts";
import { useI18n } from "#i18n/t.ts";
import { reportMobileError } from "#client/monitoring/crash-monitoring.ts";
import { completeMobileStartup } from "#client/monitoring/watchdog.ts";
import { mobileTokens } from "../theme/appearance.ts";
import { fontWeight } from "../theme/tokens.ts";

interface Props {
  children: ReactNode;
}

/** Catches what is thrown while drawing, and draws everything anew when asked to. */
export class AppErrorBoundary extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    reportMobileError(error, "react.render");
    void endStartup();
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    return <TryAgain onPress={() => this.setState({ failed: false })} />;
  }
}

/** The splash screen would hide the way out, and the watchdog report a second fault. */
async function endStartup() {
  try {
    await splash.hide();
    completeMobileStartup();
  } catch {} // Reported above is what matters.
}

function TryAgain({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  const { background, primary, primaryForeground } = mobileTokens();
  return (
    <View style={[styles.page, { backgroundColor: background }]}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: primary, opacity: pressed ? 0.7 : 1 },
        ]}
      >
        <Text style={[styles.label, { color: primaryForeground }]}>{t("Try again")}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center", justifyContent: "center", gap: 18, padding: 28 },
  button: { minHeight: 44, borderRadius: 12, paddingHorizontal: 20, paddingVertical: 12 },
  label: { fontSize: 15, fontWeight: fontWeight.semibold },
});
