/*
 * Checks the Android manifest that results from the app's configuration, without building the app.
 * `manifestFor` runs Expo's command line in a process of its own and takes the manifest out of the
 * JSON it prints, so the tests can compare permissions, queries and update settings under
 * different environments.
 */
import { execFileSync } from "node:child_process";
import { expect, test } from "vitest";

/** What `expo prebuild` would write into AndroidManifest.xml. Libraries add theirs when it is built. */
function manifestFor(environment: object) {
  // Later entries win: an update address set in the shell is blanked, and a test can still put in
  // its own.
  const env = { ...process.env, UPDATES_URL: "", EXPO_OFFLINE: "1", ...environment };
  const json = execFileSync("expo", ["config", "--type", "introspect", "--json"], { env });
  return JSON.parse(json.toString())["_internal"].modResults.android.manifest.manifest;
}

/**
 * The attributes of an XML element stand under `$`, so this has the shape of a whole `meta-data`
 * entry.
 */
const setting = (name: string, value: string) => ({
  $: { "android:name": `expo.modules.updates.${name}`, "android:value": value },
});

test("the manifest lets the app reach private servers, open links and listen", () => {
  const manifest = manifestFor({});
  const [application] = manifest.application;
  expect(application.$).toMatchObject({
    "android:usesCleartextTraffic": "true",
    "android:allowBackup": "false",
  });
  for (const wanted of ["http", "https", "mailto", "tel", "android.speech.RecognitionService"]) {
    // The quotes matter: without them "http" would also be found inside "https".
    expect(JSON.stringify(manifest.queries)).toContain(`"${wanted}"`);
  }
  expect(manifest["uses-permission"]).toEqual(
    expect.arrayContaining([
      { $: { "android:name": "android.permission.RECORD_AUDIO" } },
      { $: { "android:name": "android.permission.SYSTEM_ALERT_WINDOW", "tools:node": "remove" } },
      { $: { "android:name": "android.permission.READ_MEDIA_IMAGES", "tools:node": "remove" } },
    ]),
  );
  expect(application["meta-data"]).toContainEqual(setting("ENABLED", "false"));
  expect(JSON.stringify(application["meta-data"])).toContain('"@drawable/notification_icon"');
});

test("no change of the phone's settings ends what is open", () => {
  const { activity } = manifestFor({}).application[0];
  // Android restarts an activity on a change that isn't in this list, and the open screens would
  // go with it.
  const changes = activity[0].$["android:configChanges"].split("|");
  expect(changes).toEqual(
    expect.arrayContaining(["fontScale", "density", "touchscreen", "locale", "uiMode"]),
  );
});

test("an update address in the environment switches updates on", () => {
  const url = "https://updates.example/manifest";
  const [application] = manifestFor({ UPDATES_URL: url }).application;
  expect(application["meta-data"]).toContainEqual(setting("ENABLED", "true"));
  expect(application["meta-data"]).toContainEqual(setting("EXPO_UPDATE_URL", url));
});
