import { secureStore } from "#platform/device/secure-store.ts";
import { clearStoredValue } from "../session/stored-value.ts";

const LAST_BOT_KEY = "velmorix.last_bot_id";

/** Settings that need a bot take it when they were opened without one. */
export async function saveLastBotId(botId: string): Promise<void> {
  if (botId.trim()) await secureStore.write(LAST_BOT_KEY, botId);
}

/** "" for none. */
export async function loadLastBotId(): Promise<string> {
  const stored = await secureStore.read(LAST_BOT_KEY).catch(() => null);
  return stored ?? "";
}

/** The next person's settings must not name that bot. */
export const forgetLastBot = (): Promise<boolean> => clearStoredValue(LAST_BOT_KEY);
