import Constants from "expo-constants";
import type * as phone from "./configured-version.ts";

/** A page has no build number. */
export const configuredVersion: typeof phone.configuredVersion = {
  version: Constants.expoConfig?.version,
  build: undefined,
};
