import { chatRpc } from "#client/chats/chat-rpc.ts";
import { spaceOfChat } from "#ui/frame/open-chat.ts";

/** How long a new bot waits before it asks what the person is working on. */
export const FOCUS_PROMPT_DELAY_MS = 10_000;

// Of the whole app: a prompt waits while the person moves between screens.
const suppressed = new Set<string>();
/** The one bot that may ask; null lets all do so that aren't suppressed. */
let allowed: string | null = null;
let pending: { botId: string; timer: ReturnType<typeof setTimeout> } | null = null;

function dropPending() {
  if (pending) clearTimeout(pending.timer);
  pending = null;
}

function ask(botId: string) {
  // The person may be in another space by now.
  chatRpc(spaceOfChat(botId), "onboarding/promptFocus", { botId }).catch(() => {});
}

/** For a bot that the person has just made. */
export function allowFocusPrompt(botId: string): void {
  suppressed.delete(botId);
  allowed = botId;
}

/** The bot will not ask any more. Without a bot, what waits is dropped. */
export function cancelFocusPrompt(botId?: string): void {
  if (botId) suppressed.add(botId);
  if (!botId || allowed === botId) allowed = null;
  if (!botId || pending?.botId === botId) dropPending();
}

/** The person has gone to this bot: no other one asks. */
export function focusPromptThreadActive(botId: string): void {
  if (allowed && allowed !== botId) cancelFocusPrompt(allowed);
  if (pending && pending.botId !== botId) cancelFocusPrompt(pending.botId);
}

/** The person's first bot asks at once. */
export function scheduleFocusPrompt(botId: string, immediately: boolean): void {
  if (suppressed.has(botId) || (allowed && allowed !== botId)) return;
  dropPending();
  if (immediately) {
    ask(botId);
    return;
  }
  const timer = setTimeout(() => {
    pending = null;
    if (!suppressed.has(botId)) ask(botId);
  }, FOCUS_PROMPT_DELAY_MS);
  pending = { botId, timer };
}
