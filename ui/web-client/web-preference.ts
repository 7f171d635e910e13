import { UI_APPEARANCE_STORAGE_KEY } from "../theme/appearance.ts";
import { type AppearancePreference, normalizeAppearancePreference } from "../theme/tokens.ts";

type KeyValueStorage = Pick<Storage, "getItem" | "setItem">;

interface StoredPreference {
  /** A value that was already read, even if it was none. */
  stored?: unknown;
  storage?: Pick<KeyValueStorage, "getItem">;
}

/** For the web client. Whatever can't be read counts as no choice. */
export function resolveAppearancePreference(options: StoredPreference = {}): AppearancePreference {
  if (options.stored !== undefined) return normalizeAppearancePreference(options.stored);
  try {
    const storage = options.storage ?? browserStorage();
    return normalizeAppearancePreference(storage?.getItem(UI_APPEARANCE_STORAGE_KEY));
  } catch {
    return "system";
  }
}

/** For the web client. A choice that can't be kept holds for this visit. */
export function persistAppearancePreference(
  preference: AppearancePreference,
  storage?: Pick<KeyValueStorage, "setItem">,
) {
  try {
    (storage ?? browserStorage())?.setItem(UI_APPEARANCE_STORAGE_KEY, preference);
  } catch {}
}

/** Reading the property itself fails where the browser forbids storage. */
const browserStorage = (): KeyValueStorage | undefined =>
  "localStorage" in globalThis ? globalThis.localStorage : undefined;
