import Constants from "expo-constants";

/** What `app.config.ts` said at the build. It stands in for what an installation can't tell. */
export const configuredVersion = {
  version: Constants.expoConfig?.version,
  build: Constants.expoConfig?.android?.versionCode?.toString(),
};
