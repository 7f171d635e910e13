/*
 * Shows one job in a page sheet: its stages while it goes on, or an explanation once it needs
 * attention. `Buttons` below offers what can be done in that status. Which sheet is open lives in
 * `computerUpdates`, so closing goes through it too, and recovering or dismissing calls it with
 * the bot's or the job's id.
 */
import { useState } from "react";
import { ActivityIndicator, StyleSheet, Text, View } from "react-native";
import type { ComputerUpdate } from "#contract/computers/computer.ts";
import { useI18n } from "#i18n/t.ts";
import { computerUpdateNeedsAttention } from "#shared/computer/computer-updates.ts";
import { computerUpdateStages } from "#shared/computer/update-stages.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormError } from "#ui/controls/form-error.tsx";
import { PageSheet } from "#ui/controls/page-sheet.tsx";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { computerUpdates } from "./computer-updates.ts";
import { stageLabels, updateTitle } from "./update-texts.ts";

/**
 * Clears only which job is open. The job itself goes on, which is why "Continue in Background" can
 * use this as well.
 */
const close = () => computerUpdates.open(null);

/** A job's stages, or what can be done about its failure. */
export function UpdateSheet({ job }: { job: ComputerUpdate }) {
  // `Buttons` is keyed by the job's id, so another job starts with no error and no busy button
  // left over from the one before.
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const title = updateTitle(job, t);
  return (
    <PageSheet label={title} onRequestClose={close}>
      <Text role="heading" style={[typeScale.title, { color: foreground }]}>
        {title}
      </Text>
      {computerUpdateNeedsAttention(job) ? (
        <Text style={[typeScale.body, { color: mutedForeground }]}>
          {job.status === "interrupted"
            ? t("Recovery is unavailable until the previous operation has stopped.")
            : t("Recovery restores the last saved workspace. Unsaved work may be lost.")}
        </Text>
      ) : (
        <Stages job={job} />
      )}
      <Buttons key={job.id} job={job} />
    </PageSheet>
  );
}

/**
 * Lists all stages of the job's action in order and marks how far it has come.
 */
function Stages({ job }: { job: ComputerUpdate }) {
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const stages = computerUpdateStages(job.action);
  // With the current stage at index 2, stages 0 and 1 get a check mark, stage 2 the spinner and
  // later ones an empty circle. A stage missing from the list gives -1, and then all of them show
  // the empty circle. Only the current label is a live region, so progress is announced without
  // the whole list being read.
  const current = stages.indexOf(job.stage);
  const labels = stageLabels(t);
  return (
    <View role="list" style={styles.stages}>
      {stages.map((stage, index) => (
        <View key={stage} role="listitem" style={styles.stage}>
          <View aria-hidden style={styles.mark}>
            {index === current ? (
              <ActivityIndicator size="small" color={foreground} />
            ) : (
              <NativeSymbol
                android={index < current ? "checkmark-circle" : "ellipse-outline"}
                size={22}
                color={mutedForeground}
              />
            )}
          </View>
          <Text
            accessibilityLiveRegion={index === current ? "polite" : "none"}
            style={[styles.label, { color: index === current ? foreground : mutedForeground }]}
          >
            {labels[stage]}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * Keeps track of the one action that may run at a time, and of whether the last one failed.
 */
function Buttons({ job }: { job: ComputerUpdate }) {
  const { t } = useI18n();
  const [running, setRunning] = useState<"recover" | "dismiss">();
  const [hasFailed, setFailed] = useState(false);

  async function run(action: "recover" | "dismiss", work: () => Promise<void>) {
    // One guard serves both buttons: while a recovery is being started, a press on "Dismiss" does
    // nothing, and the other way round.
    if (running) return;
    setRunning(action);
    // Takes away the error of the last try before the new one starts.
    setFailed(false);
    // The rejection is caught here, so the next line still runs and the buttons can be used again
    // after a failure.
    await work().catch(() => setFailed(true));
    setRunning(undefined);
  }

  // Asks for "failed" itself and not for the need of attention, because an interrupted job needs
  // attention too but must offer neither recovery nor dismissal.
  return (
    <View style={styles.buttons}>
      <FormError text={hasFailed ? t("Could not complete action") : undefined} />
      {job.status === "failed" ? (
        <>
          <NativeActionButton
            label={t("Recover computer")}
            busy={running === "recover"}
            onPress={() => void run("recover", () => computerUpdates.start(job.botId, "recover"))}
          />
          <NativeActionButton
            label={t("Dismiss")}
            prominence="secondary"
            fill
            busy={running === "dismiss"}
            onPress={() => void run("dismiss", () => computerUpdates.dismiss(job.id))}
          />
        </>
      ) : (
        // Work may still run on an interrupted one, so it can't be dismissed either.
        <NativeActionButton
          label={t("Continue in Background")}
          prominence="secondary"
          fill
          onPress={close}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  stages: { gap: 18 },
  stage: { flexDirection: "row", alignItems: "center", gap: 12 },
  mark: { width: 24, height: 24, alignItems: "center", justifyContent: "center" },
  label: { ...typeScale.body, flex: 1 },
  buttons: { gap: 12 },
});
