/*
 * Shows how a connection stands: feedback beside the part of the form that it concerns, and a row
 * for a stored credential with its disconnect button. Both draw from the view that the store
 * derives, and disconnecting is left to the editor.
 */
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { SettingsFooter, SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsError } from "#ui/settings/settings-status.tsx";
import { useResolvedAppearance } from "#ui/theme/appearance.ts";
import { systemGreen } from "#ui/theme/colors.ts";
import { confirmDisconnect } from "../confirm-disconnect.ts";
import type { SectionProps } from "../editor/connection-editor.ts";
import type { Feedback, FeedbackSection } from "../editor/connection-state.ts";

/** Renders the feedback if it belongs to this section. */
export function FeedbackLine({
  feedback,
  section,
}: {
  feedback: Feedback;
  section: FeedbackSection;
}) {
  // The state holds one feedback at a time, so several of these lines can be on the page and at
  // most one section's lines show text. An error wins over a notice.
  if (feedback.section !== section) return null;
  if (feedback.error) return <SettingsError text={feedback.error} />;
  return feedback.notice ? <SettingsFooter>{feedback.notice}</SettingsFooter> : null;
}

export function ConnectionStatus({ view, editor }: SectionProps) {
  const { t } = useI18n();
  const green = systemGreen(useResolvedAppearance());
  // Stands after the hooks, which have to run on every render, with or without a credential.
  if (!view.credential) return null;

  async function disconnect() {
    // Nothing is disconnected until the confirmation resolves to a truthy value.
    if (await confirmDisconnect(view.displayName)) await editor.disconnectCredential();
  }

  return (
    <SettingsGroup>
      <SettingsRow
        title={t("Connected")}
        leading={<NativeSymbol android="checkmark-circle" size={20} color={green} />}
        style={{ paddingVertical: 4 }}
        trailing={
          <NativeActionButton
            variant="text"
            prominence="destructive"
            fill={false}
            label={view.busy === "disconnect" ? t("Disconnecting…") : t("Disconnect")}
            disabled={view.isBusy}
            onPress={() => void disconnect()}
          />
        }
      />
    </SettingsGroup>
  );
}
