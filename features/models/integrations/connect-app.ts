import { rpc } from "#client/api/rpc.ts";
import { openWebAddress } from "#client/consent/open-web-address.ts";
import { loadLastBotId } from "#client/stores/last-bot.ts";
import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { connectCatalogItem } from "#shared/integrations/connect-catalog-item.ts";

interface ConnectScope {
  /** Whether the person is still where they asked for the app: nowhere else may a page open. */
  hasFocus: () => boolean;
  isCurrent: () => boolean;
  signal?: AbortSignal;
}

/**
 * Adds an account at an app. It goes on when the screen is left, and tells who is still there when
 * the sign-in takes too long to wait for.
 */
export async function connectApp(
  app: ConnectionCatalogItem,
  connections: readonly Connection[],
  { hasFocus, isCurrent, signal = new AbortController().signal }: ConnectScope,
) {
  const result = await connectCatalogItem(app, connections, {
    begin: (input) => rpc("connections/begin", input),
    complete: (input) => rpc("connections/complete", input),
    openUrl: async (address) => hasFocus() && openWebAddress(address),
    signal,
    isCurrent,
  });
  if (result.status === "pending" && hasFocus()) {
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
