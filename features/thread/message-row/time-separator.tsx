/*
 * Draws a centred heading with the day and time of a message, worded in the language of the
 * interface. The text is made by formatTimeSeparator, which gets the current day along with the
 * words for today and yesterday.
 */
import { memo } from "react";
import { StyleSheet, Text } from "react-native";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { formatTimeSeparator } from "#shared/thread/transcript.ts";
import { useToday } from "#ui/hooks/use-today.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";

/** The day and the time above a message that follows a pause. */
export const TimeSeparator = memo(function TimeSeparator({ createdAt }: { createdAt?: string }) {
  const { faintForeground } = useMobileTokens();
  const { locale, t } = useI18n();
  const today = new Date(useToday());
  // This stands below the hooks because React needs them to run in the same order on every render,
  // with or without a time.
  if (!createdAt) return null;
  const labels = { today: t("Today"), yesterday: t("Yesterday") };
  return (
    <Text
      accessibilityRole="header"
      aria-level={3}
      selectable={false}
      style={[styles.time, { color: faintForeground }]}
    >
      {formatTimeSeparator(createdAt, dateLocaleForUi(locale), labels, today)}
    </Text>
  );
});

const styles = StyleSheet.create({
  time: { ...typeScale.caption, paddingVertical: 12, textAlign: "center", userSelect: "none" },
});
