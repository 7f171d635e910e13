import { router } from "expo-router";
import { type ReactNode, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { LateIndicator } from "../controls/late-indicator.tsx";
import { InSpaceContext } from "../hooks/in-space.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { PlainPage } from "./plain-page.tsx";
import { type RouteParams, useRouteSpace } from "./use-route-space.ts";

/** What belongs to one space, by the parameter that names it. */
const owned = ["botId", "groupId", "artifactId"];

interface OwnSpaceProps {
  params: object | undefined;
  children: ReactNode;
}

/**
 * Around each screen of the root stack. One about a bot, a group or a file is shown in its own space,
 * also when a chat of another space has lain on top of it.
 */
export function OwnSpace({ params = {}, children }: OwnSpaceProps) {
  const isOwned = owned.some((name) => name in params);
  return isOwned ? <InOwnSpace params={{ ...params }}>{children}</InOwnSpace> : children;
}

function InOwnSpace({ params, children }: { params: RouteParams; children: ReactNode }) {
  const space = useRouteSpace(params);
  const isReady = space === "ready";
  // A screen that comes back stays mounted, with all that was typed there.
  const [wasReady, setWasReady] = useState(isReady);
  if (isReady && !wasReady) setWasReady(true);
  if (space === "failed") return <SpaceFailed />;
  return wasReady || isReady ? (
    <InSpaceContext value={isReady}>{children}</InSpaceContext>
  ) : (
    <Waiting />
  );
}

export function Waiting() {
  const { background } = useMobileTokens();
  return (
    <View style={[styles.page, { backgroundColor: background }]}>
      <LateIndicator />
    </View>
  );
}

function SpaceFailed() {
  const { t } = useI18n();
  return (
    <PlainPage
      title={t("Could not switch spaces")}
      action={t("Return to inbox")}
      onAction={() => router.dismissTo("/")}
    />
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center", justifyContent: "center" },
});
