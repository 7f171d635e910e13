import { StyleSheet, Text, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { NativeActionButton } from "./button.tsx";

export interface LoadFailureProps {
  message: string;
  /** Stands on the button in place of "Retry". */
  label?: string;
  onRetry: () => void;
}

export function LoadFailure({ message, label, onRetry }: LoadFailureProps) {
  const { t } = useI18n();
  const { destructive } = useMobileTokens();
  return (
    <View style={styles.column}>
      <Text
        accessibilityRole="alert"
        accessibilityLiveRegion="assertive"
        style={[styles.message, { color: destructive }]}
      >
        {message}
      </Text>
      <NativeActionButton
        label={label ?? t("Retry")}
        prominence="secondary"
        fill={false}
        onPress={onRetry}
      />
    </View>
  );
}

const styles = StyleSheet.create({ column: { gap: 8 }, message: { fontSize: 14 } });
