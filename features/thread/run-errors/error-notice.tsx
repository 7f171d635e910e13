/*
 * Shows a failure as an alert card with one headline and, if there is more to say, a body below
 * it. The headline is the summary or else the error, and this choice also decides whether the
 * error text and the details link appear in the body. ThreadFetchErrorNotice reuses the card for a
 * failed load and passes only an error, so it shows a headline alone.
 */
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { formatDate } from "#shared/runs/format-date.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import { type RecoveryAction, RunErrorAction } from "./run-error-buttons.tsx";

export interface ThreadErrorNoticeProps {
  /**
   * The headline if there is no summary, otherwise the smaller text below it.
   */
  error?: string | null | undefined;
  /** The headline, in place of the error. */
  summary?: string | null | undefined;
  /** When a limit ends, in milliseconds. */
  resetAt?: number | undefined;
  /**
   * Has an effect only together with a summary.
   */
  onDetails?: (() => void) | undefined;
  action?: RecoveryAction | null | undefined;
}

/**
 * Fixed to UTC, so the same moment names the same day on devices in different zones.
 */
const resetDay = { month: "short", day: "numeric", timeZone: "UTC" } as const;

/**
 * Gives undefined for a missing time and for one that is now or past, so the notice does not
 * announce a limit that has already ended.
 */
const dayAhead = (time: number | undefined, locale: string) =>
  time !== undefined && time > Date.now()
    ? formatDate(new Date(time), locale, resetDay)
    : undefined;

/** Says what went wrong in one line, and what helps. */
export function ThreadErrorNotice(props: ThreadErrorNoticeProps) {
  const { error, summary, resetAt, onDetails, action } = props;
  const { t, locale } = useI18n();
  const tokens = useMobileTokens();
  const { fontScale } = useWindowDimensions();
  // With || an empty summary counts as none and the error moves up. If both are empty, nothing is
  // drawn.
  const headline = summary || error;
  if (!headline) return null;

  const date = dayAhead(resetAt, locale);
  // Without a summary the error is already the headline and would stand there twice.
  const detail = summary ? error : undefined;
  const showDetails = summary ? onDetails : undefined;
  // The icon grows with the user's font size. At scale 1 the column is 18 wide and the body is set
  // in by 26, the column plus the headline's gap of 8, so it lines up with the headline text. The
  // padding centres the icon on the first line: a line height of 20 less the icon's 15 leaves 5,
  // half of it above.
  const iconWidth = 18 * fontScale;
  const muted = [typeScale.caption, { color: tokens.mutedForeground }];
  return (
    <View
      role="alert"
      aria-live="assertive"
      style={[styles.card, { backgroundColor: tokens.card }]}
    >
      <View style={styles.headline}>
        <View style={{ width: iconWidth, paddingTop: (5 * fontScale) / 2 }}>
          <NativeSymbol
            ios="exclamationmark.triangle.fill"
            android="warning"
            size={15 * fontScale}
            color={tokens.warning}
          />
        </View>
        <Text style={[styles.summary, { color: tokens.foreground }]}>{headline}</Text>
      </View>
      {(detail || date || action || showDetails) && (
        <View style={[styles.body, { marginStart: iconWidth + 8 }]}>
          {detail ? <Text style={muted}>{detail}</Text> : null}
          {date ? <Text style={muted}>{t("Resets {date}.", { date })}</Text> : null}
          {action ? <RunErrorAction {...action} /> : null}
          {showDetails ? (
            <Pressable
              role="link"
              {...textPressLook}
              hitSlop={{ top: 14, bottom: 14, left: 8, right: 8 }}
              onPress={showDetails}
              style={styles.details}
            >
              <Text style={[styles.link, { color: tokens.link }]}>{t("Details")}</Text>
            </Pressable>
          ) : null}
        </View>
      )}
    </View>
  );
}

export interface ThreadFetchErrorNoticeProps {
  error: string | null | undefined;
  /** The thread on screen is the copy from disk. */
  showingSaved: boolean;
}

/** Stands below the list when the thread could not be loaded. */
export function ThreadFetchErrorNotice({ error, showingSaved }: ThreadFetchErrorNoticeProps) {
  const { t } = useI18n();
  if (!error) return null;
  // With a saved copy on screen the error itself is replaced by a note that what is shown may be
  // old.
  const text = showingSaved ? t("Couldn't refresh — showing the last loaded messages.") : error;
  return (
    <View style={styles.below}>
      <ThreadErrorNotice error={text} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 12, marginTop: 12, padding: 14, borderRadius: 16 },
  headline: { flexDirection: "row", gap: 8 },
  summary: { flex: 1, fontSize: 15, lineHeight: 20, fontWeight: fontWeight.semibold },
  body: { gap: 12 },
  details: { alignSelf: "flex-start" },
  link: { ...typeScale.caption, fontWeight: fontWeight.semibold },
  below: { marginBottom: 24 },
});
