/*
 * Shows a single routine, found by its id in the bot's list of routines. The route supplies the
 * ids, `useBotRoutines` the list and the state of its reading, and these together choose between
 * the routine, a failure with a retry, a loading sign and a not-found page. The run history is
 * mounted once the routine has been found.
 */
import { Stack } from "expo-router";
import { Text, View } from "react-native";
import { errorText } from "#client/errors/error-text.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { openChat } from "#ui/frame/open-chat.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsFailure, SettingsLoading } from "#ui/settings/settings-status.tsx";
import { createSettingsStyles } from "#ui/settings/settings-styles.ts";
import { useThemedStyles } from "#ui/theme/appearance.ts";
import { loadBotRoutines } from "./bot-routines.ts";
import { RoutineRunHistory } from "./routine-run-history.tsx";
import { routineStatusLine } from "./routine-texts.ts";
import { useBotRoutines } from "./use-bot-routines.ts";

/**
 * Each part may be missing, as a link can be opened without it. Just the two ids are required; the
 * name and the origin merely adjust what is shown.
 */
type Params = { botId?: string; botName?: string; routineId?: string; origin?: string };

/** One routine with its prompt and its runs. */
export function RoutineDetail() {
  const { t } = useI18n();
  const styles = useThemedStyles(createSettingsStyles);
  // The empty default lets the hook below be called with a string even for an incomplete link.
  const { botId = "", botName, routineId, origin } = useRouteParams<Params>();
  const list = useBotRoutines(botId, { poll: false });
  // Undefined both while the list is missing and when the list lacks the routine; the checks below
  // tell these apart.
  const routine = list.routines?.find(({ id }) => id === routineId);

  // Has to come after the hooks, which React needs in the same order on each render.
  if (!botId || !routineId) return <NotFoundScreen reason={t("Routine link is incomplete")} />;
  // A list that an earlier screen left in the cache may be older than the routine.
  if (!routine && list.readSinceShown && !list.failedSinceShown) {
    return <NotFoundScreen reason={t("This routine no longer exists")} />;
  }

  // The routine is tested first, so one found in the cached list stays on view even when a fresh
  // read fails. The failure and its retry appear just when there is nothing to show. The button to
  // the conversation is left out for the origin "profile".
  return (
    <SettingsPage>
      <Stack.Screen options={{ title: routine?.name ?? t("Routine") }} />
      {routine ? (
        <>
          <SettingsGroup>
            <SettingsRow title={routineStatusLine(routine, t)} />
          </SettingsGroup>
          <SettingsGroup label={t("Prompt")}>
            <View style={styles.row}>
              <Text selectable style={[styles.title, styles.titleColumn]}>
                {routine.prompt}
              </Text>
            </View>
          </SettingsGroup>
          {origin === "profile" ? null : (
            <NativeActionButton
              label={t("Open conversation")}
              onPress={() => openChat({ botId, name: botName || t("Bot") })}
            />
          )}
          <RoutineRunHistory routineId={routine.id} botName={botName} />
        </>
      ) : list.failedSinceShown ? (
        <SettingsFailure
          message={errorText(list.error, t("Could not load routine"))}
          onRetry={() => void loadBotRoutines(botId)}
        />
      ) : (
        <SettingsLoading />
      )}
    </SettingsPage>
  );
}
