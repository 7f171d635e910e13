import { Text, View } from "react-native";
import { FormError } from "../controls/form-error.tsx";
import { LateIndicator } from "../controls/late-indicator.tsx";
import { LoadFailure, type LoadFailureProps } from "../controls/load-failure.tsx";
import { type GlyphName, NativeSymbol } from "../controls/symbol.tsx";
import type { Action } from "../hooks/use-action.ts";
import type { Load } from "../hooks/use-load.ts";
import { useMobileTokens, useThemedStyles } from "../theme/appearance.ts";
import { createSettingsStyles } from "./settings-styles.ts";

interface SettingsStatusProps {
  load: Pick<Load<unknown>, "data" | "error" | "retry">;
  /** Its failure is shown before that of the load. */
  action?: Pick<Action, "error" | "setError">;
}

/**
 * Stands first on a page. Before the first answer it is a spinner or a failure with "Retry";
 * afterwards a failure is one line above the data.
 */
export function SettingsStatus({ load, action }: SettingsStatusProps) {
  const error = action?.error ?? load.error;
  if (load.data !== undefined) return <SettingsError text={error} />;
  if (error === undefined) return <SettingsLoading />;

  function retry() {
    action?.setError(undefined);
    load.retry();
  }
  return <SettingsFailure message={error} onRetry={retry} />;
}

export function SettingsFailure(failure: LoadFailureProps) {
  const styles = useThemedStyles(createSettingsStyles);
  return (
    <View style={[styles.card, styles.failure]}>
      <LoadFailure {...failure} />
    </View>
  );
}

/** A line of error text in line with the rows' titles. Without a text it renders nothing. */
export function SettingsError({ text }: { text: string | null | undefined }) {
  const styles = useThemedStyles(createSettingsStyles);
  if (!text) return null;
  return (
    <View style={styles.inset}>
      <FormError text={text} />
    </View>
  );
}

export function SettingsLoading() {
  const styles = useThemedStyles(createSettingsStyles);
  return (
    <View style={styles.placeholder}>
      <LateIndicator />
    </View>
  );
}

/** Stands in the place of a list that has no entries. */
export function SettingsEmpty({ text, icon }: { text: string; icon?: GlyphName }) {
  const styles = useThemedStyles(createSettingsStyles);
  const { faintForeground } = useMobileTokens();
  return (
    <View style={styles.placeholder}>
      {icon ? <NativeSymbol android={icon} size={36} color={faintForeground} /> : null}
      <Text role="status" style={styles.placeholderText}>
        {text}
      </Text>
    </View>
  );
}
