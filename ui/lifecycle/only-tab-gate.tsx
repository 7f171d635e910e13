import { type ReactNode, useEffect, useState } from "react";
import { View } from "react-native";
import { completeMobileStartup } from "#client/monitoring/watchdog.ts";
import { bootstrapI18n } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { files } from "#platform/device/files.ts";
import { onlyTab } from "#platform/runtime/only-tab.ts";
import { loadAppearancePreference, useMobileTokens } from "../theme/appearance.ts";
import { PlainPage } from "../frame/plain-page.tsx";

/** Asked once: to a second question this tab would hear that the app already runs, namely here. */
let claim: Promise<boolean> | undefined;

/** A browser that has no way to tell lets the app run. */
const claimTab = () => (claim ??= onlyTab.claim().catch(() => true));

/** Lets the app start once no other tab runs it, and once its files can be read. */
export function OnlyTabGate({ children }: { children: ReactNode }) {
  const { t } = useI18n();
  const { background } = useMobileTokens();
  const [state, setState] = useState<"waiting" | "open" | "in another tab">("waiting");

  async function start(isOnlyTab: boolean) {
    if (isOnlyTab) {
      await files.ready().catch(() => {}); // the app then starts with what it can read
      setState("open");
      return;
    }
    completeMobileStartup(); // this tab waits for a person, which is no stall
    await Promise.all([loadAppearancePreference(), bootstrapI18n()]);
    setState("in another tab");
  }

  async function takeOver() {
    claim = onlyTab.takeOver();
    await start(await claim);
  }

  useEffect(() => void claimTab().then(start), []);

  if (state === "open") return children;
  if (state === "waiting") return <View style={{ flex: 1, backgroundColor: background }} />;
  return (
    <PlainPage
      icon="albums-outline"
      title={t("Velmorix is open in another tab")}
      action={t("Use here")}
      onAction={() => void takeOver()}
    />
  );
}
