import { secureStore } from "#platform/device/secure-store.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { installMobileEarlyErrorReporting } from "./early-errors.ts";
import { startMobileMonitoring } from "./start-monitoring.ts";
import { startMobileStartupWatchdog } from "./watchdog.ts";

// The app's entry imports this file for its effect, above the routes: what fails while they load is
// then reported.
installMobileEarlyErrorReporting(secureStore, appInfo);
startMobileStartupWatchdog();
startMobileMonitoring();
