import { secureStore } from "#platform/device/secure-store.ts";
import { configureMobileMonitoring } from "./crash-monitoring.ts";
import { selectedServerOrigin } from "./monitored-server.ts";

/** Reports go to the server from the first step on, at first without a session. */
export function startMobileMonitoring(): void {
  try {
    const origin = selectedServerOrigin(secureStore);
    if (/^https?:/.test(origin)) void configureMobileMonitoring(origin);
  } catch {} // The server is asked once its address has loaded.
}
