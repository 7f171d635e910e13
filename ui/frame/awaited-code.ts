import type { Href } from "expo-router";
import { tabStorage } from "#platform/device/tab-storage.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";

/** A screen to open after signing in, at the server that its link was for. */
export interface WantedScreen {
  href: Href;
  apiBase: string;
  /** Whose session had it open, where one had. */
  userId: string | undefined;
}

interface AwaitedCode {
  apiBase: string;
  form: { mode: string; name: string; email: string };
  wanted: WantedScreen | undefined;
}

const KEY = "velmorix.awaited-code";
/** As long as the code itself. */
const LIFETIME_MS = 5 * 60_000;

/** While its person reads the mail, a phone may end the app, and its browser loads the tab anew. */
export function keepAwaitedCode(awaited: AwaitedCode): void {
  const expiresAt = Date.now() + LIFETIME_MS;
  tabStorage.setItem(KEY, JSON.stringify({ ...awaited, expiresAt }));
}

export function readAwaitedCode(): AwaitedCode | undefined {
  const stored = parseJsonObject(tabStorage.getItem(KEY) ?? "");
  if (!(Number(stored?.["expiresAt"]) > Date.now())) return undefined;
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- nobody else writes there
  return stored as unknown as AwaitedCode;
}

export const forgetAwaitedCode = (): void => tabStorage.removeItem(KEY);
