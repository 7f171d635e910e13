/*
 * Gathers what goes wrong in the app. Logged warnings and errors join reported exceptions in
 * `device.problems`, while the envelopes meant for Sentry are decoded into `reports`.
 */
import { fake } from "../device.ts";

const WARNING = 2;

/** Where warnings and errors leave the app. Returns the crash reports that it has sent. */
export const errors = fake((device) => {
  const reports: string[] = [];
  device.globals["nativeLoggingHook"] = (text: string, level: number) => {
    if (level >= WARNING) device.problems.push(text);
    else if (process.env["PHONE_LOG"]) console.log(text);
  };
  device.nativeModule("ExceptionsManager", {
    // The raw stack says more than the message, which serves only when there is no stack.
    reportException: (error: { message: string; extraData?: { rawStack?: string } }) =>
      void device.problems.push(error.extraData?.rawStack ?? error.message),
  });
  const unanswered = ["fetchNativeRelease", "fetchNativeSdkInfo", "fetchNativeDeviceContexts"];
  device.nativeModule("RNSentry", {
    ...Object.fromEntries(unanswered.map((name) => [name, () => device.soon(null)])),
    initNativeSdk: () => device.soon(true),
    closeNativeSdk: () => device.soon(),
    captureEnvelope(base64: string) {
      // `atob` gives one character for each byte, so ASCII text can be searched as it stands.
      reports.push(atob(base64));
      return device.soon(true);
    },
  });
  return { reports };
});
