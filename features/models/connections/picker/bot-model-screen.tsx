import { router, useLocalSearchParams } from "expo-router";
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useLoad } from "#ui/hooks/use-load.ts";
import { chatModelPickerChoices } from "./chat-model-picker-choices.ts";
import { ModelPickerList } from "./model-picker-list.tsx";

/** Picks a bot's model where a menu would be too long, and hands it to the bot's settings. */
export function BotModelScreen() {
  const { t } = useI18n();
  const { botId, value = "" } = useLocalSearchParams<{ botId?: string; value?: string }>();
  const { data, error } = useLoad(
    (signal) =>
      Promise.all([
        rpc("me", undefined, { signal }),
        rpc("models/list", undefined, { signal }),
        rpc("models/credentials", undefined, { signal }),
      ]),
    { when: "once", fallback: t("Could not load model settings") },
  );
  if (!botId) return <NotFoundScreen />;
  return (
    <ModelPickerList
      choices={data ? chatModelPickerChoices(...data, value, t) : null}
      selectedKey={value}
      error={error ?? null}
      onSelect={({ key }) =>
        router.dismissTo({ pathname: "/bot-settings", params: { botId, model: key } })
      }
    />
  );
}
