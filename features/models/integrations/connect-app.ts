import { openWebAddress } from "#client/api/open-web-address.ts";
import { rpc } from "#client/api/rpc.ts";
import { loadLastBotId } from "#client/stores/last-bot.ts";
import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { connectCatalogItem } from "#shared/integrations/connect-catalog-item.ts";

/** Adds an account at an app. It tells the person when the sign-in takes too long to wait for. */
export async function connectApp(
  app: ConnectionCatalogItem,
  connections: readonly Connection[],
  isCurrent: () => boolean,
  signal: AbortSignal = new AbortController().signal,
) {
  const result = await connectCatalogItem(app, connections, {
    begin: (input) => rpc("connections/begin", input),
    complete: (input) => rpc("connections/complete", input),
    openUrl: openWebAddress,
    signal,
    isCurrent,
  });
  if (result.status === "pending") {
    const advice = t("Finish connecting in the browser, then refresh this page.");
    showAlert(t("Connection pending"), advice);
  }
  // The app is connected whether or not the bot hears of it.
  if (result.status === "connected") notifyAppConnected(app, isCurrent).catch(() => {});
  return result;
}

/** The bot that was open last may have asked for this app, and can go on now. */
async function notifyAppConnected(app: ConnectionCatalogItem, isCurrent: () => boolean) {
  const botId = await loadLastBotId();
  if (botId === "" || !isCurrent()) return;
  await rpc("onboarding/appConnected", { botId, provider: app.slug, connectorId: app.connectorId });
}
