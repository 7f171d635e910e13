import type { ExpoConfig } from "expo/config";
import {
  AndroidConfig,
  withAndroidColors,
  withAndroidColorsNight,
  withAndroidManifest,
  withAndroidStyles,
  withMainActivity,
} from "expo/config-plugins";

const night = "#141414";
const foregroundImage = "./assets/icon-foreground.png";

/** Android draws the icon in one colour. It would make a blank disc of the app's own. */
const notices = { icon: "./assets/icon-notification.png", color: "#9B5CF6" };

/** A release shortens the names of classes, and drops constructors that no code calls by name. */
const releaseKeeps = [
  // `givenUp` knows a passkey that was declined by the name of its class.
  "-keepnames class androidx.credentials.exceptions.domerrors.**",
  // Before Android 14 the passkeys' provider is looked up by its name.
  "-keep class androidx.credentials.playservices.** { *; }",
];

const building = {
  // Android can't allow this for address ranges: `normalizeApiBase` keeps it to private hosts.
  usesCleartextTraffic: true,
  // From Android 11 on, no program is found for a link whose scheme isn't named here. Expo's
  // template names "https".
  manifestQueries: {
    intent: ["http", "mailto", "tel"].map((scheme) => ({ action: "VIEW", data: { scheme } })),
  },
  extraProguardRules: releaseKeeps.join("\n"),
};

/**
 * Android ends the activity, and with it whatever is open or half written, at each change of the
 * device that isn't listed here. A foldable changes its density when it unfolds, and a tablet that is
 * docked to a monitor most of the others.
 */
const survived = [
  "fontScale",
  "fontWeightAdjustment",
  "grammaticalGender",
  "density",
  "colorMode",
  "locale",
  "layoutDirection",
  "touchscreen",
  "navigation",
];

const keepActivity = (config: ExpoConfig): ExpoConfig =>
  withAndroidManifest(config, (manifest) => {
    const { $ } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const listed = $["android:configChanges"]?.split("|") ?? [];
    $["android:configChanges"] = [...new Set([...listed, ...survived])].join("|");
    return manifest;
  });

/** Else the permission to use them hides the app from devices that lack one, as many Chromebooks do. */
const optionalHardware = ["camera", "camera.autofocus", "microphone"];

const allowLackingHardware = (config: ExpoConfig): ExpoConfig =>
  withAndroidManifest(config, (manifest) => {
    manifest.modResults.manifest["uses-feature"] = optionalHardware.map((name) => ({
      $: { "android:name": `android.hardware.${name}`, "android:required": "false" },
    }));
    return manifest;
  });

const unheardScreenshots = `
  // From Android 14 on, the system says at each screenshot that the app has noticed it, because
  // expo-screen-capture registers for that at launch. Nothing here wants to know.
  override fun registerScreenCaptureCallback(
    executor: java.util.concurrent.Executor,
    callback: android.app.Activity.ScreenCaptureCallback
  ) {}
  override fun unregisterScreenCaptureCallback(
    callback: android.app.Activity.ScreenCaptureCallback
  ) {}
`;

const ignoreScreenshots = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, (activity) => {
    const { contents } = activity.modResults;
    if (contents.includes(unheardScreenshots)) return activity;
    const { appendContentsInsideDeclarationBlock: append } = AndroidConfig.CodeMod;
    activity.modResults.contents = append(contents, "class MainActivity", unheardScreenshots);
    return activity;
  });

const backMethod = "override fun invokeDefaultOnBackPressed() {";
const leaveForBackground = `
      // Android ends an activity that a notification or a link has opened. The app would lose its
      // voice with it: expo-speech then shuts its engine down, and makes no other.
      if (moveTaskToBack(true)) return
`;

/** Back at home leaves the app as it is, however it was opened. */
const keepOpen = (config: ExpoConfig): ExpoConfig =>
  withMainActivity(config, (activity) => {
    const { contents } = activity.modResults;
    if (contents.includes(leaveForBackground)) return activity;
    if (!contents.includes(backMethod)) throw new Error("MainActivity has no method for Back.");
    activity.modResults.contents = contents.replace(backMethod, backMethod + leaveForBackground);
    return activity;
  });

/** Of the system's alerts, carets and selections, which Android would else draw in a green of its own. */
const accent = { day: "#0C64C1", night: "#7CBBFF", selection: "#663B82F6" };

function withAccent(config: ExpoConfig): ExpoConfig {
  const { assignColorValue } = AndroidConfig.Colors;
  const { assignStylesValue, getAppThemeGroup } = AndroidConfig.Styles;
  const sets = [
    [withAndroidColors, accent.day],
    [withAndroidColorsNight, accent.night],
  ] as const;
  for (const [withColors, value] of sets) {
    withColors(config, (colors) => {
      colors.modResults = assignColorValue(colors.modResults, { name: "accent", value });
      return colors;
    });
  }
  const items = { colorAccent: "@color/accent", "android:textColorHighlight": accent.selection };
  return withAndroidStyles(config, (styles) => {
    for (const [name, value] of Object.entries(items)) {
      const item = { add: true, parent: getAppThemeGroup(), name, value };
      styles.modResults = assignStylesValue(styles.modResults, item);
    }
    return styles;
  });
}

/** The README lists what a build takes from its environment. */
export default function appConfig(): ExpoConfig {
  const { PASSKEY_RP_IDS = "", UPDATES_URL, PUSH_PROJECT_ID, GOOGLE_SERVICES_FILE } = process.env;
  const config: ExpoConfig = {
    name: "Velmorix",
    slug: "velmorix",
    scheme: "tovela",
    version: "1.0.0",
    orientation: "default",
    userInterfaceStyle: "automatic",
    platforms: ["android", "web"],
    icon: "./assets/icon.png",
    android: {
      package: "app.velmorix",
      allowBackup: false,
      adaptiveIcon: { foregroundImage, backgroundColor: night },
      // Expo's template asks to draw over other apps, and expo-screen-capture to see all pictures
      // and to hear of screenshots.
      blockedPermissions: [
        "android.permission.SYSTEM_ALERT_WINDOW",
        "android.permission.READ_MEDIA_IMAGES",
        "android.permission.DETECT_SCREEN_CAPTURE",
      ],
      googleServicesFile: GOOGLE_SERVICES_FILE || undefined,
    },
    web: { bundler: "metro", output: "single", favicon: "./assets/icon.png" },
    runtimeVersion: { policy: "appVersion" },
    updates: UPDATES_URL ? { url: UPDATES_URL } : { enabled: false },
    extra: {
      passkeyRpIds: PASSKEY_RP_IDS.split(/[\s,]+/).filter(Boolean),
      pushProjectId: PUSH_PROJECT_ID || undefined,
    },
    plugins: [
      ["expo-router", { asyncRoutes: false, sitemap: false }],
      ["expo-splash-screen", { image: foregroundImage, imageWidth: 200, backgroundColor: night }],
      ["expo-build-properties", { android: building }],
      "expo-system-ui",
      ["expo-notifications", notices],
      ["expo-audio", { enableBackgroundPlayback: false }],
      "expo-speech-recognition",
      "expo-image-picker",
    ],
    experiments: { reactCompiler: true, typedRoutes: true, chunking: { mode: "granular" } },
  };
  return withAccent(keepOpen(ignoreScreenshots(allowLackingHardware(keepActivity(config)))));
}
