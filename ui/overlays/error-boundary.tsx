import { Component, type ReactNode } from "react";
import { Pressable, StyleSheet, Text, View } from "react-native";
import { reportMobileError } from "#client/monitoring/crash-monitoring.ts";
import { completeMobileStartup } from "#client/monitoring/watchdog.ts";
import { useI18n } from "#i18n/t.ts";
import { splash } from "#platform/runtime/splash.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { fontWeight } from "../theme/tokens.ts";

interface Props {
  children: ReactNode;
}

interface ErrorBoundaryProps extends Props {
  fallback: (retry: () => void) => ReactNode;
  /** The record that is rendered. Another one gets a new try. */
  record?: unknown;
  onError?: () => void;
}

interface State {
  failed: boolean;
  record: unknown;
}

/** Catches and reports what is thrown while its children render. All around it stands. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, State> {
  override state: State = { failed: false, record: this.props.record };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  static getDerivedStateFromProps({ record }: ErrorBoundaryProps, state: State) {
    return record === state.record ? null : { failed: false, record };
  }

  override componentDidCatch(error: unknown) {
    reportMobileError(error, "react.render");
    this.props.onError?.();
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    return this.props.fallback(() => this.setState({ failed: false }));
  }
}

const tryAgain = (retry: () => void) => <TryAgain onPress={retry} />;

/** Around the whole app, which it renders anew when asked to. */
export const AppErrorBoundary = ({ children }: Props) => (
  <ErrorBoundary fallback={tryAgain} onError={() => void endStartup()}>
    {children}
  </ErrorBoundary>
);

/** Around one screen or pane: the header above it still leads back. */
export const ScreenErrorBoundary = ({ children }: Props) => (
  <ErrorBoundary fallback={tryAgain}>{children}</ErrorBoundary>
);

/** The splash screen would hide the way out, and the watchdog report a second fault. */
async function endStartup() {
  try {
    await splash.hide();
    completeMobileStartup();
  } catch {} // Reported above is what matters.
}

function TryAgain({ onPress }: { onPress: () => void }) {
  const { t } = useI18n();
  const { background, primary, primaryForeground } = useMobileTokens();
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
