import { StyleSheet, View } from "react-native";
import { showFailure } from "#client/errors/show-failure.ts";
import type { Routine } from "#contract/work/routines.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsEmpty, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { loadBotRoutines, removeBotRoutine, setRoutineActive } from "./bot-routines.ts";
import { RoutineList } from "./routine-list.tsx";
import { deviceTimeZone } from "./routine-texts.ts";
import { useBotRoutines } from "./use-bot-routines.ts";

/** A bot's routines. They are made in the chat; here they are switched and deleted. */
export function Routines() {
  const { t } = useI18n();
  const { botId = "", name } = useRouteParams<{ botId?: string; name?: string }>();
  const { routines, error } = useBotRoutines(botId);
  const deleting = useAction();

  const open = ({ id }: Routine) =>
    openInOwnSpace({
      pathname: "/routine",
      params: { botId, botName: name, routineId: id, origin: "profile" },
    });

  const toggle = (routine: Routine, active: boolean) =>
    setRoutineActive(botId, routine, active, (failure) =>
      showFailure(t("Could not update routine"), failure),
    );

  async function confirmDelete(routine: Routine) {
    const isConfirmed = await confirmDestructive({
      title: routine.name.trim()
        ? t('Delete "{name}"?', { name: routine.name })
        : t("Delete this routine?"),
      message: t("This permanently deletes the routine and its run history."),
      action: t("Delete"),
    });
    if (!isConfirmed) return;
    await deleting.run(() => removeBotRoutine(botId, routine.id), {
      alert: t("Could not delete routine"),
    });
  }

  if (!botId) return <NotFoundScreen />;
  return (
    <SettingsPage>
      {routines && routines.length > 0 ? (
        <RoutineList
          routines={routines}
          timeZone={deviceTimeZone()}
          canDelete={!deleting.isBusy}
          onOpen={open}
          onToggle={toggle}
          onDelete={(routine) => void confirmDelete(routine)}
        />
      ) : (
        <View style={styles.middle}>
          {routines ? (
            <SettingsEmpty
              icon="time-outline"
              text={t("Ask this Bot in chat to set up a routine.")}
            />
          ) : error ? (
            <LoadingFailed onRetry={() => void loadBotRoutines(botId)} />
          ) : (
            <SettingsLoading />
          )}
        </View>
      )}
    </SettingsPage>
  );
}

function LoadingFailed({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18n();
  return (
    <>
      <SettingsEmpty icon="alert-circle-outline" text={t("Could not load routines")} />
      <NativeActionButton
        label={t("Try Again")}
        variant="text"
        style={styles.retry}
        onPress={onRetry}
      />
    </>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, justifyContent: "center" },
  retry: { alignSelf: "center", minHeight: 44, marginTop: -40 },
});
