/*
 * Shows a bot's face, name and title, with rows that lead to its settings, routines, artifacts and
 * computer, and a switch for notifications. The bot id comes from the route, and two hooks load
 * the profile and the routines from it. The page is drawn at once and filled in as they answer, so
 * the rows work before the bot has arrived.
 */
import { Stack } from "expo-router";
import { StyleSheet, Text, View } from "react-native";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useBotRoutines } from "#features/computer/routines/use-bot-routines.ts";
import { useI18n } from "#i18n/t.ts";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { displayName } from "#shared/text/display-names.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsGroup } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsRow } from "#ui/settings/settings-row.tsx";
import { SettingsSwitch } from "#ui/settings/settings-switch.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { useBotProfile } from "./use-bot-profile.ts";

const AVATAR_SIZE = 96;

/** Who a bot is, and the ways to all that belongs to it. */
export function BotProfile() {
  // The name is optional and serves only until the bot's own is loaded; without an id there is
  // nothing to show.
  const { botId = "", name } = useRouteParams<{ botId?: string; name?: string }>();
  // The key gives each bot a fresh profile, so no state of the last one lingers when the route
  // changes.
  return botId ? <Profile key={botId} botId={botId} knownName={name} /> : <NotFoundScreen />;
}

function Profile({ botId, knownName }: { botId: string; knownName: string | undefined }) {
  const { t } = useI18n();
  const { foreground, mutedForeground } = useMobileTokens();
  const { bot, notify, setNotify } = useBotProfile(botId);
  // Undefined while there are no routines to count, which is not the same as 0: the row then shows
  // no value, while a loaded list without active ones shows "0 on". Of three routines with two
  // active it shows "2 on".
  const activeCount = useBotRoutines(botId).routines?.filter(({ active }) => active).length;
  // The loaded name wins over the one from the route, and the word for "Bot" is the last resort.
  // The result is also passed on to the routines and computer pages.
  const name = displayName(bot?.name ?? knownName, t("Bot"));

  // The switch waits for the bot, while the rows above need just the id. It stands last, so its
  // late arrival moves nothing.
  return (
    <SettingsPage>
      <Stack.Screen options={{ title: name }} />
      <View style={styles.identity}>
        <View style={styles.avatar}>
          {bot ? (
            <BotAvatar
              color={bot.color}
              avatarSet={bot.avatarSet}
              identity={bot.id}
              status={runStatusOf(bot.status)}
              size={AVATAR_SIZE}
            />
          ) : null}
        </View>
        <Text role="heading" aria-level={2} style={[styles.name, { color: foreground }]}>
          {name}
        </Text>
        {/* Its line is there from the start, so that the rows below never move. */}
        <Text style={[styles.title, { color: mutedForeground }]}>{bot?.title || " "}</Text>
      </View>
      <SettingsGroup>
        <SettingsRow
          title={t("Chat settings")}
          chevron
          onPress={() => openInOwnSpace({ pathname: "/bot-settings", params: { botId } })}
        />
        <SettingsRow
          title={t("Routines")}
          value={activeCount === undefined ? null : t("{count} on", { count: activeCount })}
          chevron
          onPress={() => openInOwnSpace({ pathname: "/routines", params: { botId, name } })}
        />
        <SettingsRow
          title={t("Artifacts")}
          chevron
          onPress={() => openInOwnSpace({ pathname: "/artifacts", params: { botId } })}
        />
        <SettingsRow
          title={t("Computer")}
          chevron
          onPress={() => openInOwnSpace({ pathname: "/computer", params: { botId, name } })}
        />
      </SettingsGroup>
      {bot ? (
        <SettingsGroup footer={t("Get notified when this Bot finishes or needs input")}>
          <SettingsSwitch label={t("Notifications")} value={notify} onChange={setNotify} />
        </SettingsGroup>
      ) : null}
    </SettingsPage>
  );
}

/**
 * The avatar's box has the size of the face, so it holds the space while the bot loads.
 */
const styles = StyleSheet.create({
  identity: { alignItems: "center", gap: 4, paddingTop: 12 },
  avatar: { width: AVATAR_SIZE, height: AVATAR_SIZE, marginBottom: 8 },
  name: { ...typeScale.title, maxWidth: "100%", textAlign: "center" },
  title: { ...typeScale.secondary, maxWidth: "100%", textAlign: "center" },
});
