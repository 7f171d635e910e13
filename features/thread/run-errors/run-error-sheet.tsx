/*
 * Explains a failed run in a sheet: a headline, what happened, an optional way out, and technical
 * details that open on request. RunErrorSheet mounts OpenSheet only while there are details, keyed
 * by their text, so a different error starts with fresh state. OpenSheet gets the readable summary
 * from useRunError, and TechnicalDetails parses the provider's answer only once it is opened.
 */
import { useState } from "react";
import { StyleSheet, Text, useWindowDimensions, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { SheetCloseButton } from "#ui/controls/sheet-close-button.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";
import { parseRunDiagnostic } from "./run-diagnostic.ts";
import { type RecoveryAction, RunErrorAction, RunErrorTextAction } from "./run-error-buttons.tsx";
import { RunErrorSheetContainer } from "./run-error-sheet-container.tsx";
import { runErrorWhatHappened } from "./run-error-texts.ts";
import { useRunError } from "./run-error.ts";

export interface RunErrorSheetProps {
  /** The error as the server stored it. Null closes the sheet. */
  details: string | null;
  /**
   * Called by both the sheet and its close button. The owner has to set details to null in
   * response, since the sheet keeps no open state of its own.
   */
  onClose: () => void;
  action?: RecoveryAction | null | undefined;
}

/** Explains one failed run and offers the way out. */
export const RunErrorSheet = ({ details, ...props }: RunErrorSheetProps) =>
  // With another error the technical details are closed again.
  details ? <OpenSheet key={details} details={details} {...props} /> : null;

function OpenSheet({ details, onClose, action }: RunErrorSheetProps & { details: string }) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const { fontScale } = useWindowDimensions();
  // Also handed to the container, so the sheet knows when its content has grown.
  const [expanded, setExpanded] = useState(false);
  const error = useRunError(details, false);
  // Stands after the hooks, which have to run in the same order on each render.
  if (!error) return null;
  return (
    <RunErrorSheetContainer label={error.summary} expanded={expanded} onClose={onClose}>
      <View style={styles.headline}>
        <View style={styles.icon}>
          <NativeSymbol
            ios="exclamationmark.triangle.fill"
            android="warning"
            size={17 * fontScale}
            color={tokens.warning}
          />
        </View>
        <Text role="heading" style={[styles.summary, { color: tokens.foreground }]}>
          {error.summary}
        </Text>
        <SheetCloseButton onPress={onClose} />
      </View>
      <Text style={[styles.explanation, { color: tokens.mutedForeground }]}>
        {runErrorWhatHappened(t, error)}
      </Text>
      {action ? <RunErrorAction {...action} /> : null}
      <RunErrorTextAction
        label={t("Technical details")}
        expanded={expanded}
        onPress={() => setExpanded(!expanded)}
      />
      {expanded ? <TechnicalDetails text={error.details} raw={details} /> : null}
    </RunErrorSheetContainer>
  );
}

/**
 * Takes two forms of the error: text is parsed for display, while raw, the details as they were
 * handed to the sheet, is what gets copied.
 */
function TechnicalDetails({ text, raw }: { text: string; raw: string }) {
  const { t, locale } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const { status, message, limit, resets } = parseRunDiagnostic(text, locale);
  // The labels serve as React keys below, so they have to differ from each other in each language.
  const rows = [
    { label: t("Status"), value: status },
    { label: t("Provider message"), value: message },
    { label: t("Limit"), value: limit },
    { label: t("Resets"), value: resets },
  ];
  // Rows without a value are skipped. If nothing could be parsed, the copy button stands alone and
  // still gives the full error.
  return (
    <>
      {rows.map(({ label, value }) =>
        value ? (
          <View key={label}>
            <Text style={[typeScale.caption, { color: mutedForeground }]}>{label}</Text>
            <Text selectable style={[styles.value, { color: foreground }]}>
              {value}
            </Text>
          </View>
        ) : null,
      )}
      <RunErrorTextAction label={t("Copy")} onPress={() => void copyText(raw)} />
    </>
  );
}

const styles = StyleSheet.create({
  headline: { minHeight: 30, flexDirection: "row", alignItems: "flex-start", gap: 8 },
  icon: { paddingTop: 2 },
  summary: { flex: 1, fontSize: 17, lineHeight: 22, fontWeight: fontWeight.semibold },
  explanation: { fontSize: 15, lineHeight: 21 },
  value: { fontSize: 16, lineHeight: 24 },
});
