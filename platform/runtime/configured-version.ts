import Constants from "expo-constants";

/** What `app.json` said when this code was built. It stands in for what an installation can't tell. */
export const configuredVersion = {
  version: Constants.expoConfig?.version,
  build: Constants.expoConfig?.android?.versionCode?.toString(),
};
