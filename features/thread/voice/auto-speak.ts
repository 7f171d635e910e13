/*
 * Decides, from plain facts and without side effects, whether the newest bot reply is to be spoken
 * now, marked as spoken in silence, or looked at again later. The caller keeps the last bot and
 * message and has to store the messageId of each seed or speak; otherwise the same reply would be
 * picked again on the next look.
 */
import { isRunWorking } from "#shared/runs/run-status.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { speechFromBlocks } from "#shared/voice/speech.ts";

export type AutoSpeakAction =
  | { action: "wait" }
  /** The message counts as spoken, though it isn't. */
  | { action: "seed"; messageId: string | null }
  | { action: "speak"; messageId: string; text: string };

export interface AutoSpeakFacts {
  botId: string;
  autoSpeak: boolean;
  focused: boolean;
  snapshotReady: boolean;
  lastSpokenBotId: string | null;
  lastSpokenMessageId: string | null;
  runStatus: string | undefined;
  messages: readonly LoadedMessage[];
}

/** Only a reply that finishes while the chat is open and the setting is on is spoken. */
export function nextAutoSpeakAction(facts: AutoSpeakFacts): AutoSpeakAction {
  if (!facts.snapshotReady) return { action: "wait" };
  const reply = facts.messages.findLast(({ role }) => role === "bot");
  // Seeding on the first look at a bot keeps old replies quiet.
  if (facts.lastSpokenBotId !== facts.botId || !facts.autoSpeak) {
    return { action: "seed", messageId: reply?.id ?? null };
  }
  const isNew = reply !== undefined && reply.id !== facts.lastSpokenMessageId;
  // Waiting leaves the caller's marker alone, so the reply stays new.
  if (!facts.focused || isRunWorking(facts.runStatus) || !isNew) return { action: "wait" };
  const text = speechFromBlocks(reply.blocks).trim();
  return text
    ? { action: "speak", messageId: reply.id, text }
    : { action: "seed", messageId: reply.id };
}
