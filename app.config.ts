import type { ExpoConfig } from "expo/config";

const night = "#141414";

/** The README lists what a build takes from its environment. */
export function appConfig(environment: Record<string, string | undefined>): ExpoConfig {
  const { PASSKEY_RP_IDS = "", UPDATES_URL, PUSH_PROJECT_ID, GOOGLE_SERVICES_FILE } = environment;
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
      adaptiveIcon: { foregroundImage: "./assets/icon-foreground.png", backgroundColor: night },
      // Expo's template asks to draw over other apps.
      blockedPermissions: ["android.permission.SYSTEM_ALERT_WINDOW"],
      googleServicesFile: GOOGLE_SERVICES_FILE || undefined,
    },
    web: { bundler: "metro", output: "single", favicon: "./assets/icon.png" },
    runtimeVersion: { policy: "appVersion" },
    updates: UPDATES_URL ? { url: UPDATES_URL } : { enabled: false },
    extra: {
      passkeyRpIds: PASSKEY_RP_IDS.split(/[\s,]+/).filter(Boolean),
      pushProjectId: PUSH_PROJECT_ID || undefined,
    },
    plugins: [["expo-router", { asyncRoutes: false, sitemap: false }]],
    experiments: { reactCompiler: true, typedRoutes: true, chunking: { mode: "granular" } },
  };
}

export default () => appConfig(process.env);
