import { appState } from "#platform/runtime/app-state.ts";
import {
  configureMobileMonitoring,
  reportMobileError,
  resetMobileMonitoring,
} from "../monitoring/crash-monitoring.ts";

let isAttached = false;

/**
 * From here on reports are sent as the person of the moment. Only for the tab that runs the app: a
 * tab that waits would keep its old address, and send it the token that the other tab has stored.
 */
export function attachSessionToMonitoring(): void {
  if (isAttached) return;
  isAttached = true;
  attach().catch((error: unknown) => reportMobileError(error, "mobile.startup"));
}

/** Loaded here, so that whatever fails in them is reported too. */
const loadSession = () =>
  Promise.all([
    import("../api/request-context.ts"),
    import("./server-change.ts"),
    import("../session/server.ts"),
    import("../session/session.ts"),
  ]);

async function attach() {
  const [{ authHeaders }, { loadApiBase }, server, session] = await loadSession();
  const { currentApiBase, subscribeApiBase } = server;
  const { currentSessionGeneration, subscribeSessionGeneration } = session;
  await loadApiBase();
  let lastApiBase = currentApiBase();

  async function configure() {
    const generation = currentSessionGeneration();
    const apiBase = currentApiBase();
    const headers = await authHeaders();
    if (generation !== currentSessionGeneration() || apiBase !== currentApiBase()) return;
    await configureMobileMonitoring(apiBase, headers);
  }
  const refresh = () => void configure().catch(() => {});

  subscribeApiBase(() => {
    const apiBase = currentApiBase();
    if (lastApiBase !== apiBase) resetMobileMonitoring();
    lastApiBase = apiBase;
    refresh();
  });
  subscribeSessionGeneration(() => {
    resetMobileMonitoring();
    refresh();
  });
  appState.onChange((state) => {
    if (state === "active") refresh();
  });
  refresh();
}
