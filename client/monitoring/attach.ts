import { appState } from "#platform/runtime/app-state.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import {
  configureMobileMonitoring,
  reportMobileError,
  resetMobileMonitoring,
} from "./crash-monitoring.ts";
import { selectedServerOrigin } from "./monitored-server.ts";

/** Reports go to the server from the first step on, at first without a session. */
export function startMobileMonitoring(): void {
  try {
    const origin = selectedServerOrigin(secureStore);
    if (/^https?:/.test(origin)) void configureMobileMonitoring(origin);
  } catch {} // The server is asked once its address has loaded.
}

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
    import("../session/server-change.ts"),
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
