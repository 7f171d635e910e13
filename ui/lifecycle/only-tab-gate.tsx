import { type ReactNode, useEffect, useSyncExternalStore } from "react";
import { View } from "react-native";
import { completeMobileStartup } from "#client/monitoring/watchdog.ts";
import { bootstrapI18n } from "#i18n/locale.ts";
import { useI18n } from "#i18n/t.ts";
import { files } from "#platform/device/files.ts";
import { onlyTab } from "#platform/runtime/only-tab.ts";
import { splash } from "#platform/runtime/splash.ts";
import { createStore } from "#shared/state/store.ts";
import { PlainPage } from "../frame/plain-page.tsx";
import { loadAppearancePreference, useMobileTokens } from "../theme/appearance.ts";

type TabState = "waiting" | "open" | "in another tab";

const tab = createStore<TabState>("waiting");
/** Asked once: to a second question this tab would hear that the app already runs, namely here. */
let claim: Promise<boolean> | undefined;

/**
 * Whether this is the only tab. Also asked before anything is drawn, so that the browser can answer
 * meanwhile. One that has no way to tell lets the app run.
 */
export const claimTab = (): Promise<boolean> => (claim ??= claimOnce());

const claimOnce = async () => enter(await onlyTab.claim().catch(() => true));

async function enter(isOnlyTab: boolean) {
  if (isOnlyTab) {
    await files.ready().catch(() => {}); // the app then starts with what it can read
  } else {
    completeMobileStartup(); // this tab waits for a person, which is no stall
    await Promise.all([loadAppearancePreference(), bootstrapI18n()]);
    await splash.hide();
  }
  tab.set(isOnlyTab ? "open" : "in another tab");
  return isOnlyTab;
}

/** Also once for both clicks: the second time this tab would send itself away. */
let takeOver: Promise<unknown> | undefined;

async function takeOverOnce() {
  try {
    await enter(await onlyTab.takeOver());
  } finally {
    takeOver = undefined;
  }
}

/** Lets the app start once no other tab runs it, and once its files can be read. */
export function OnlyTabGate({ children }: { children: ReactNode }) {
  const { t } = useI18n();
  const { background } = useMobileTokens();
  const state = useSyncExternalStore(tab.subscribe, tab.read);
  useEffect(() => void claimTab(), []);

  if (state === "open") return children;
  if (state === "waiting") return <View style={{ flex: 1, backgroundColor: background }} />;
  return (
    <PlainPage
      icon="albums-outline"
      title={t("Velmorix is open in another tab")}
      action={t("Use here")}
      onAction={() => void (takeOver ??= takeOverOnce())}
    />
  );
}
