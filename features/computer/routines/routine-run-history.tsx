/*
 * Shows the runs of one routine, page by page, and leads from a run to its message or to an
 * explanation of its failure. `useRoutineRuns` supplies the runs and the calls for more; this code
 * turns them into rows, a button and an error sheet. The one state held here is the error text
 * that the sheet shows.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { RoutineRun } from "#contract/work/routines.ts";
import { RunErrorSheet } from "#features/thread/run-errors/run-error-sheet.tsx";
import { useRunError } from "#features/thread/run-errors/run-error.ts";
import { dateLocaleForUi } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { formatRoutineRunAt } from "#shared/runs/run-history.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { openChat } from "#ui/frame/open-chat.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsLoading } from "#ui/settings/settings-status.tsx";
import { activityStatusLabel } from "#ui/texts/activity-labels.ts";
import { useRoutineRuns } from "./use-routine-runs.ts";

/** The message that a run produced, in its chat. */
export function routineRunDestination(run: RoutineRun, botName?: string) {
  // A run without a message leads nowhere. The group is tested before the bot, so a run that has
  // both opens in the group.
  const { messageId, groupId, botId } = run;
  if (!messageId) return null;
  if (groupId) return { pathname: "/group-thread", params: { groupId, messageId } } as const;
  // Without a name, or with an empty one, the key is left out altogether.
  const params = { botId, messageId, ...(botName && { name: botName }) };
  return { pathname: "/thread", params } as const;
}

export function RoutineRunHistory(props: { routineId: string; botName: string | undefined }) {
  const { t } = useI18n();
  const { runs, failed, hasOlder, loadingOlder, loadOlder, retry } = useRoutineRuns(
    props.routineId,
  );
  // Null while no error has been picked; closing the sheet sets it back.
  const [openError, setOpenError] = useState<string | null>(null);
  // After a failed first read `runs` is still missing, but the view below must appear, since it
  // holds the button to try again.
  if (!runs && !failed) return <SettingsLoading />;

  function rowOf(run: RoutineRun) {
    const destination = routineRunDestination(run, props.botName);
    // An error text on a run with any other status is ignored.
    const error = run.status === "failed" ? run.error : null;
    const explain = error ? () => setOpenError(error) : undefined;
    // The message wins over the explanation: a failed run that produced a message opens the chat.
    // With neither, `onPress` is undefined and the row shows no chevron.
    const onPress = destination ? () => openChat(destination.params) : explain;
    return <RunRow key={run.id} run={run} error={error} onPress={onPress} />;
  }

  // A failure adds a row below the runs already loaded instead of replacing them. The one button
  // has two roles: without runs it retries the first read, with runs it loads older ones and goes
  // away when there are none.
  return (
    <View>
      <SettingsGroup label={t("Run history")}>
        {runs?.length === 0 ? <SettingsRow dimmed title={t("No runs yet")} /> : runs?.map(rowOf)}
        {failed ? <SettingsRow dimmed title={t("Could not load run history")} /> : null}
      </SettingsGroup>
      {!runs || hasOlder ? (
        <NativeActionButton
          label={runs ? t("Load older runs") : t("Try Again")}
          variant="text"
          busy={loadingOlder}
          style={styles.more}
          onPress={runs ? loadOlder : retry}
        />
      ) : null}
      <RunErrorSheet details={openError} onClose={() => setOpenError(null)} />
    </View>
  );
}

interface RunRowProps {
  run: RoutineRun;
  error: string | null;
  onPress: (() => void) | undefined;
}

/**
 * A component of its own because `useRunError` is a hook: called from `rowOf`, the number of hook
 * calls would change with the number of runs.
 */
function RunRow({ run, error, onPress }: RunRowProps) {
  const { t, locale } = useI18n();
  return (
    <SettingsRow
      title={formatRoutineRunAt(run, dateLocaleForUi(locale))}
      detail={useRunError(error)?.summary}
      value={run.status === "completed" ? null : activityStatusLabel(run.status, t)}
      chevron={onPress !== undefined}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({ more: { alignSelf: "center", minHeight: 44, marginTop: 8 } });
