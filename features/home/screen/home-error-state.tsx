/*
 * Fills the place of the chats with an icon, a title and at most one way out when loading has
 * failed. The failure kind picks the look and the button, and the caller does the actual retry or
 * sign-in through callbacks. While a new attempt is loading, a spinner replaces the button, so it
 * can't be pressed twice.
 */
import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import type { LoadFailureKind } from "#client/errors/load-failure.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { type GlyphName, NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { fontWeight } from "#ui/theme/tokens.ts";

export interface HomeErrorStateProps {
  kind: LoadFailureKind;
  message: string;
  loading: boolean;
  onRetry: () => void;
  onSignIn: () => void;
}

const GENERAL_TITLE = "Could not load chats";

const looks: Record<LoadFailureKind, { title: string; icon: GlyphName }> = {
  offline: { title: "Could not reach the server", icon: "cloud-offline-outline" },
  session: { title: "Your session expired", icon: "person-circle-outline" },
  server: { title: "The server had a problem", icon: "cloud-outline" },
  other: { title: GENERAL_TITLE, icon: "alert-circle-outline" },
};

/** In place of the chats, when none could be loaded. */
export function HomeErrorState(props: HomeErrorStateProps) {
  const { kind, message, loading } = props;
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  // The icon is drawn at 0.75 opacity, so dark mode takes the stronger colour.
  const iconColor = useResolvedAppearance() === "dark" ? foreground : mutedForeground;
  // A kind outside the table falls back to the general look, and WayOut then offers another try.
  const { title, icon } = looks[kind] ?? looks.other;
  // The message is shown for the "other" kind alone, and not when it would repeat the title.
  // "Could not load chats" adds no second line, neither in English nor translated, while "Not for
  // you" does.
  const saysMore = kind === "other" && message !== "" && ![title, t(title)].includes(message);
  return (
    <View accessibilityRole="alert" style={styles.block}>
      <View style={styles.icon}>
        <NativeSymbol android={icon} size={40} color={iconColor} />
      </View>
      <Text style={[styles.title, { color: foreground }]}>{t(title)}</Text>
      {saysMore ? <Text style={[styles.detail, { color: mutedForeground }]}>{message}</Text> : null}
      {loading ? <ActivityIndicator color={mutedForeground} /> : <WayOut {...props} />}
    </View>
  );
}

/** Nothing that the user can do mends the server. */
function WayOut({ kind, onRetry, onSignIn }: HomeErrorStateProps) {
  const { t } = useI18n();
  if (kind === "server") return null;
  if (kind === "session") {
    return (
      <NativeActionButton
        label={t("Sign in")}
        variant="text"
        fill={false}
        style={styles.action}
        onPress={onSignIn}
      />
    );
  }
  // Reached by "offline", "other" and any kind without a branch above.
  return (
    <NativeActionButton
      label={t("Try again")}
      prominence="secondary"
      size="compact"
      style={styles.action}
      onPress={onRetry}
    />
  );
}

const styles = StyleSheet.create({
  block: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    gap: 8,
    paddingHorizontal: 32,
    paddingBottom: 210,
  },
  icon: { opacity: 0.75 },
  title: { fontSize: 17, fontWeight: fontWeight.semibold, textAlign: "center" },
  detail: { fontSize: 15, lineHeight: 20, textAlign: "center" },
  action: { alignSelf: "center" },
});
