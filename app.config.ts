import type { ExpoConfig } from "expo/config";
import { AndroidConfig, withAndroidManifest } from "expo/config-plugins";

const night = "#141414";
const foregroundImage = "./assets/icon-foreground.png";

/** Android draws the icon in one colour. It would make a blank disc of the app's own. */
const notices = { icon: "./assets/icon-notification.png", color: "#9B5CF6" };

const building = {
  // Android can't allow this for address ranges: `normalizeApiBase` keeps it to private hosts.
  usesCleartextTraffic: true,
  // From Android 11 on, no program is found for a link whose scheme isn't named here. Expo's
  // template names "https".
  manifestQueries: {
    intent: ["http", "mailto", "tel"].map((scheme) => ({ action: "VIEW", data: { scheme } })),
  },
  // `givenUp` knows a passkey that was declined by the name of its class, which a release shortens.
  extraProguardRules: "-keepnames class androidx.credentials.exceptions.domerrors.**",
};

/**
 * Android ends the activity, and with it whatever is open or half written, at each change of the
 * device that isn't listed here. A foldable changes its density when it unfolds, and a tablet that is
 * docked to a monitor most of the others.
 */
const survived = [
  "fontScale",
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

/** The README lists what a build takes from its environment. */
export default function appConfig(): ExpoConfig {
  const { PASSKEY_RP_IDS = "", UPDATES_URL, PUSH_PROJECT_ID, GOOGLE_SERVICES_FILE } = process.env;
  return keepActivity({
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
      // Expo's template asks to draw over other apps, and expo-screen-capture to see all pictures.
      blockedPermissions: [
        "android.permission.SYSTEM_ALERT_WINDOW",
        "android.permission.READ_MEDIA_IMAGES",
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
  });
}
