import type { ExpoConfig } from "expo/config";

const night = "#141414";
const foregroundImage = "./assets/icon-foreground.png";

const reach = {
  // Android can't allow this for address ranges: `normalizeApiBase` keeps it to private hosts.
  usesCleartextTraffic: true,
  // From Android 11 on, no program is found for a link whose scheme isn't named here. Expo's
  // template names "https".
  manifestQueries: {
    intent: ["http", "mailto", "tel"].map((scheme) => ({ action: "VIEW", data: { scheme } })),
  },
};

/** The README lists what a build takes from its environment. */
export default function appConfig(): ExpoConfig {
  const { PASSKEY_RP_IDS = "", UPDATES_URL, PUSH_PROJECT_ID, GOOGLE_SERVICES_FILE } = process.env;
  return {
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
      ["expo-build-properties", { android: reach }],
      "expo-system-ui",
      "expo-audio",
      "expo-speech-recognition",
      "expo-image-picker",
    ],
    experiments: { reactCompiler: true, typedRoutes: true, chunking: { mode: "granular" } },
  };
}
