/*
 * Turns the events of the screen's page into changes of the shared state. Each state the page
 * reports goes through the reconnect policy, whose answer clears the error, starts a delayed
 * reconnect or shows a failure. `reconnecting` holds the controller of the newest attempt, so that
 * a new attempt or the caller can cancel it.
 */
import { t } from "#i18n/t.ts";
import {
  createScreenReconnect,
  SCREEN_RECONNECT_DELAY_MS,
  screenProbeUrl,
  waitForScreenPage,
} from "#shared/computer/screen-reconnect.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { screenPageStatus } from "../page/screen-page.ts";
import { isProxiedScreenPage } from "../page/screen-url.ts";
import type { ScreenPageEvents } from "../page/screen-web-view.tsx";
import type { ComputerParts } from "./computer-actions.ts";

/** Decides what follows from the events of the screen's page: an error, a reconnect or a reload. */
export function createPageWatch({ read, change, controller }: ComputerParts) {
  const policy = createScreenReconnect();
  let reconnecting: AbortController | undefined;
  const cancelReconnect = () => reconnecting?.abort();
  const showFailure = (screenError: string) => change({ screenError });

  // A failed refresh is swallowed on purpose: `reloads` is still counted up, for example from 2 to
  // 3.
  async function reloadScreen() {
    await controller.refresh().catch(() => {});
    change({ reloads: read().reloads + 1 });
  }

  /** Waits for the page to be back first: a reload into a 503 would end in an error. */
  async function reconnect(url: string | null) {
    // Ends the earlier attempt before its controller is replaced, or two attempts could each
    // reload the screen.
    cancelReconnect();
    reconnecting = new AbortController();
    const { signal } = reconnecting;
    // Only a proxied page is really probed. Any other URL, or none, counts as 200.
    const probe = async (limit: AbortSignal) =>
      url && isProxiedScreenPage(url) ? screenPageStatus(screenProbeUrl(url), fetch, limit) : 200;
    await abortableDelay(SCREEN_RECONNECT_DELAY_MS, signal);
    if ((await waitForScreenPage(probe, { signal })) !== "cancelled") await reloadScreen();
  }

  const pageEvents: ScreenPageEvents = {
    onScreenState(state, report) {
      // A report is kept only while connected, so an old one can't outlive its connection.
      change({ report: state === "connected" ? (report ?? null) : null });
      const answer = policy.report(state);
      if (answer === "none") change({ screenError: null });
      else if (answer === "reconnect") void reconnect(read().loadedUrl ?? read().url);
      else if (state === "failed") showFailure(t("Could not connect to the computer screen"));
      else showFailure(t("The screen connection closed."));
    },
    onLoadStart() {
      change({ report: null });
      policy.loaded();
    },
    onError() {
      controller.invalidateScreen();
      showFailure(t("Could not load the desktop. This device cannot reach the screen URL."));
    },
    // Reloads at once, with neither the delay nor the probe of a reconnect.
    onRendererLost: () => void reloadScreen(),
  };

  return { pageEvents, reloadScreen, cancelReconnect };
}
