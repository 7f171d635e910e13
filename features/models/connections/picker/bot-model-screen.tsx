import { router } from "expo-router";
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { chatModelPickerChoices } from "./chat-model-picker-choices.ts";
import { ModelPickerList } from "./model-picker-list.tsx";

type Params = { botId?: string; spaceId?: string; value?: string };

/** Picks a bot's model where a menu would be too long, and hands it to the bot's settings. */
export function BotModelScreen() {
  const { t } = useI18n();
  const { botId, spaceId, value = "" } = useRouteParams<Params>();
  const load = useLoad(
    (signal) =>
      Promise.all([
        rpc("me", undefined, { signal }),
        rpc("models/list", undefined, { signal }),
        rpc("models/credentials", undefined, { signal }),
      ]),
    { when: "once", fallback: t("Could not load model settings") },
  );
  if (!botId) return <NotFoundScreen />;
  if (!load.data)
    return (
      <SettingsPage>
        <SettingsStatus load={load} />
      </SettingsPage>
    );
  return (
    <ModelPickerList
      choices={chatModelPickerChoices(...load.data, value, t)}
      selectedKey={value}
      onSelect={({ key }) =>
        router.dismissTo({ pathname: "/bot-settings", params: { botId, spaceId, model: key } })
      }
    />
  );
}
