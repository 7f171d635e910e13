import type { Place } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { openWebAddress } from "#client/consent/open-web-address.ts";
import { noteSession } from "#client/session/note-session.ts";
import { loadLastBotId } from "#client/stores/last-bot.ts";
import type { Connection, ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { connectCatalogItem } from "#shared/integrations/connect-catalog-item.ts";

interface ConnectScope {
  /** Whether the person is still where they asked for the app: nowhere else may a page open. */
  hasFocus: () => boolean;
  /** Which gets the app. */
  place: Place;
  signal?: AbortSignal;
}

/**
 * Adds an account at an app. It goes on when the screen or its space is left, and tells who is still
 * there when the sign-in takes too long to wait for.
 */
export async function connectApp(
  app: ConnectionCatalogItem,
  connections: readonly Connection[],
  { hasFocus, place, signal = new AbortController().signal }: ConnectScope,
) {
  const lastBotId = loadLastBotId();
  const result = await connectCatalogItem(app, connections, {
    begin: async (input) => rpc("connections/begin", input, await place()),
    complete: async (input) => rpc("connections/complete", input, await place()),
    openUrl: async (address) => hasFocus() && openWebAddress(address),
    signal,
    isCurrent: noteSession(),
  });
  if (result.status === "pending" && hasFocus()) {
    const advice = t("Finish connecting in the browser, then refresh this page.");
    showAlert(t("Connection pending"), advice);
  }
  if (result.status !== "connected") return result;
  // The bot that was open last may have asked for this app, and can go on now.
  const botId = await lastBotId;
  const { slug: provider, connectorId } = app;
  if (botId) {
    const options = await place();
    // The app is connected whether or not the bot hears of it.
    rpc("onboarding/appConnected", { botId, provider, connectorId }, options).catch(() => {});
  }
  return result;
}
