import { type ErrorHandler, globalErrorHandler } from "#platform/runtime/error-handler.ts";
import { flushStartupError, hasCrashClient, reportMobileError } from "./crash-monitoring.ts";
import type { StoreNow } from "./monitored-server.ts";
import { keepError, openErrorStore } from "./pending-error.ts";
import type { AppIdentity } from "./startup-error.ts";
import { startUpdateErrorWindow } from "./update-errors.ts";

let isInstalled = false;

/** The first step of a launch: errors from here on are reported, if need be by the next launch. */
export function installMobileEarlyErrorReporting(store: StoreNow, appIdentity: AppIdentity): void {
  if (isInstalled) return;
  isInstalled = true;
  startUpdateErrorWindow(store);
  openErrorStore(store, appIdentity);
  const handler = globalErrorHandler();
  handler?.set(earlyHandler(handler.get()));
}

function earlyHandler(next: ErrorHandler): ErrorHandler {
  let isEnding = false;
  return (error, isFatal) => {
    if (hasCrashClient()) {
      next(error, isFatal);
    } else if (!isFatal) {
      reportMobileError(error, "react.render");
      next(error, isFatal);
    } else if (!isEnding) {
      // The next handler ends the app. What fails until then is a consequence of this.
      isEnding = true;
      keepError(error);
      void afterReport(() => next(error, isFatal));
    }
  };
}

async function afterReport(end: () => void) {
  await flushStartupError();
  end();
}
