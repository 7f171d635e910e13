import { router } from "expo-router";
import { type ComponentType, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { LateIndicator } from "../controls/late-indicator.tsx";
import { OwnSpaceContext } from "../hooks/leaving.ts";
import { useMobileTokens } from "../theme/appearance.ts";
import { PlainPage } from "./plain-page.tsx";
import { useRouteSpace } from "./use-route-space.ts";

export interface OwnSpaceOptions {
  /** The screen stays when its space is deleted: it says so itself, and gives back what was written. */
  outlivesSpace?: boolean;
}

/**
 * The screen is shown only in its own space, also when a chat of another one has lain on top of it.
 * Calls go to the selected space.
 */
export function inOwnSpace<Props extends object>(
  Screen: ComponentType<Props>,
  { outlivesSpace = false }: OwnSpaceOptions = {},
) {
  return function ScreenInOwnSpace(props: Props) {
    const space = useRouteSpace();
    const isReady = space === "ready";
    // A screen that comes back stays mounted, with all that was typed there.
    const [wasReady, setWasReady] = useState(isReady);
    if (isReady && !wasReady) setWasReady(true);
    const isOver = space === "gone" && !(outlivesSpace && wasReady);
    if (space === "failed" || isOver) return <SpaceFailed />;
    if (!isReady && !wasReady) return <Waiting />;
    return (
      <OwnSpaceContext value={space}>
        <Screen {...props} />
      </OwnSpaceContext>
    );
  };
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
