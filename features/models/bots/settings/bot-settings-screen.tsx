/*
 * Loads what the settings form needs and decides when it may appear. The bot, the model data and
 * the context cards load side by side. The bot is enough to show the form, the settled context
 * completes it, and the model data isn't waited for. Before that a status with a retry takes the
 * page.
 */
import { rpc } from "#client/api/rpc.ts";
import { useI18n } from "#i18n/t.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { usePartsShown } from "#ui/hooks/use-parts-shown.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SettingsStatus } from "#ui/settings/settings-status.tsx";
import { useBotContext } from "../context/use-bot-context.ts";
import type { ModelData } from "./bot-model.ts";
import { BotSettingsForm } from "./bot-settings-form.tsx";

/** One bot's "Chat settings". */
export function BotSettingsScreen() {
  const { botId = "" } = useRouteParams<{ botId?: string }>();
  // The key mounts everything anew for another bot, so that the loads that run once run again and
  // no edits carry over.
  return botId ? <LoadingBotSettings key={botId} botId={botId} /> : <NotFoundScreen />;
}

function LoadingBotSettings({ botId }: { botId: string }) {
  const { t } = useI18n();
  const bot = useLoad((signal) => rpc("bots/get", { botId }, { signal }), {
    when: "once",
    fallback: t("Could not load bot"),
  });
  const models = useLoad(loadModelData, {
    when: "once",
    fallback: t("Could not load model settings"),
  });
  const context = useBotContext(botId);

  function retry() {
    // Retries all three loads, though the status shows only the bot's.
    for (const load of [bot, models, context]) load.retry();
  }

  const shownParts = usePartsShown([bot.data !== undefined, context.isSettled]);
  if (bot.data && shownParts > 0) {
    // With 0 parts the status shows, with 1 the form without its lower part, with 2 all of it.
    const isWhole = shownParts > 1;
    return (
      <BotSettingsForm loaded={bot.data} models={models} context={context} isWhole={isWhole} />
    );
  }
  return (
    <SettingsPage>
      <SettingsStatus load={{ ...bot, retry }} />
    </SettingsPage>
  );
}

async function loadModelData(signal: AbortSignal): Promise<ModelData> {
  // If one request fails, the whole load does, so `ModelData` never lacks a part.
  const [me, catalog, credentials] = await Promise.all([
    rpc("me", undefined, { signal }),
    rpc("models/list", undefined, { signal }),
    rpc("models/credentials", undefined, { signal }),
  ]);
  return { me, catalog, credentials };
}
