import * as Application from "expo-application";
import Constants from "expo-constants";
import { Platform } from "react-native";

/** Which build this is. What is not known is null. */
export interface AppInfo {
  applicationId: string | null;
  nativeApplicationVersion: string | null;
  nativeBuildVersion: string | null;
  /** Of Android; null elsewhere. */
  apiLevel: number | null;
  /** What the build's configuration carries for us. */
  passkeyRpIds: readonly string[];
  pushProjectId: string | null;
}

const extra: Record<string, unknown> = Constants.expoConfig?.extra ?? {};
const texts = (value: unknown) =>
  Array.isArray(value) ? value.filter((each): each is string => typeof each === "string") : [];

export const appInfo: AppInfo = {
  applicationId: Application.applicationId,
  nativeApplicationVersion: Application.nativeApplicationVersion,
  nativeBuildVersion: Application.nativeBuildVersion,
  apiLevel: Platform.OS === "android" ? Platform.Version : null,
  passkeyRpIds: texts(extra["passkeyRpIds"]),
  pushProjectId: Constants.easConfig?.projectId ?? texts([extra["pushProjectId"]])[0] ?? null,
};
