/*
 * Answers what the app asks about its phone and its build, such as language, layout direction,
 * accessibility and configuration. What the app does to the system is written to `seen`. A test
 * gets that same object, with `moveTo` added to send the app away and back, so it sees each change
 * as it happens.
 */
import { randomFillSync, randomUUID } from "node:crypto";
import { getConfig } from "expo/config";
import { vi } from "vitest";
import { fake } from "../device.ts";

/**
 * For native functions that reply through a callback: `answer(false)` calls its first argument
 * with false, at once.
 */
const answer = (value: unknown) => (take: (value: unknown) => void) => take(value);

/** What a build embeds: app.config.ts after its plugins have run. */
function builtConfig(environment: Record<string, string>) {
  // The variables are there only while Expo evaluates the configuration. `unstubAllEnvs` takes
  // back all stubs, so one that a test has set earlier is gone as well.
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value);
  const { exp } = getConfig(process.cwd(), { isPublicConfig: true });
  vi.unstubAllEnvs();
  return exp;
}

/** Which phone and build this is, and the app's life on it. */
export const system = fake((device) => {
  const { language, hasScreenReader, environment, storage } = device.setup;
  const config = builtConfig(environment);
  const seen = {
    restarts: 0,
    isSplashShown: true,
    isAway: false,
    announced: new Array<string>(),
    /** Of the system's own, below the app. */
    buttons: "dark",
    language,
  };

  const reactNativeVersion = { major: 0, minor: 88, patch: 2 };
  device.nativeModule(
    "PlatformConstants",
    {},
    { Version: 36, isTesting: false, reactNativeVersion },
  );
  device.nativeModule("SourceCode", {}, { scriptURL: "assets://index.android.bundle" });
  device.nativeModule(
    "AppState",
    { getCurrentAppState: answer({ app_state: "active" }) },
    { initialAppState: "active" },
  );
  device.nativeModule("Appearance", { getColorScheme: () => "light" });
  device.nativeModule("AccessibilityInfo", {
    isReduceMotionEnabled: answer(false),
    isTouchExplorationEnabled: answer(hasScreenReader),
    isAccessibilityServiceEnabled: answer(hasScreenReader),
    announceForAccessibility: (text: string) => void seen.announced.push(text),
  });

  // The rule of I18nUtil.kt, which holds for each new layout. The app is told only at its start.
  const { preferences } = storage;
  // Forcing wins over everything; otherwise the language decides, unless `allowRTL` is stored as
  // false. With `ar-EG` and nothing stored this is true, after `allowRTL(false)` it is false, and
  // `forceRTL(true)` makes it true again.
  const isRightToLeft = () =>
    preferences["forceRTL"] === true ||
    (preferences["allowRTL"] !== false && /^(ar|he|fa|ur)/.test(seen.language));
  device.nativeModule(
    "I18nManager",
    {
      // Goes to storage, so a phone that starts later with the same storage takes it up.
      allowRTL: (value: boolean) => void (preferences["allowRTL"] = value),
      forceRTL: (value: boolean) => void (preferences["forceRTL"] = value),
    },
    { isRTL: isRightToLeft(), doLeftAndRightSwapInRTL: true },
  );
  device.expoModule("ExpoLocalization", { getLocales: () => [{ languageTag: seen.language }] });

  device.expoModule("ExponentConstants", {
    manifest: JSON.stringify(config),
    executionEnvironment: "bare",
  });
  device.expoModule("ExpoApplication", {
    applicationId: config.android?.package,
    nativeApplicationVersion: config.version,
    nativeBuildVersion: "1",
  });
  device.expoModule("ExpoUpdates", {
    isEnabled: false,
    manifest: {},
    manifestString: null,
    updateId: null,
    commitTime: null,
    channel: null,
    initialContext: {},
    // Counts the request and restarts nothing itself.
    reload: async () => void (seen.restarts += 1),
  });
  device.expoModule("ExpoNavigationBar", {
    setStyle: async (style: string) => void (seen.buttons = style),
    setHidden: async () => {},
  });
  device.expoModule("ExpoSplashScreen", { hide: () => void (seen.isSplashShown = false) });
  device.expoModule("ExpoCrypto", {
    // The wrapper drops arguments, which Node's function would take for its options.
    randomUUID: () => randomUUID(),
    getRandomValues: randomFillSync,
  });
  device.expoModule("ExpoFontLoader", { getLoadedFonts: () => [] });
  device.expoModule("ExpoAsset", {
    downloadAsync: (url: string) => device.soon(`file:///cache/${url}`),
  });

  return Object.assign(seen, {
    isRightToLeft,
    moveTo(state: "active" | "background") {
      // Set before the event, so an alert that the app shows while it handles going away is
      // already lost.
      seen.isAway = state === "background";
      device.emit("appStateDidChange", { app_state: state });
    },
  });
});
