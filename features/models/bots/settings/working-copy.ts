/*
 * Turns a stored bot into the form's editable values, and an edited form back into the smallest
 * update. `changesOf` passes the stored bot through `workingCopyOf` first, so that both sides are
 * compared in the same shape. An empty result means that there is nothing to send, which callers
 * use to tell whether the form has changes.
 */
import type { BotChanges } from "#client/chats/chat-operations.ts";
import { resolveBotAvatarSet } from "#contract/avatar-value.ts";
import type { Bot, ComputerMode, ThinkingLevel } from "#contract/bots/bot.ts";
import { modelOptionKey } from "#shared/models/choices.ts";
import type { AvatarLook } from "../avatar/avatar-sheet.tsx";
import { type ModelData, resolvedModelKey, selectedModel, thinkingLevelsOf } from "./bot-model.ts";

/** The settings that wait for "Save". */
export interface WorkingCopy extends AvatarLook {
  description: string;
  instructions: string;
  /**
   * A change here never shows up in `changesOf`, so whoever saves must send it separately.
   */
  computerMode: ComputerMode;
  autoSpeak: boolean;
  /** Empty for the space's default. */
  modelKey: string;
  /** Empty for the model's default. */
  thinkingLevel: ThinkingLevel | "";
}

/**
 * A bot stores provider and model apart, so these two fields stand in for the single `modelKey`.
 */
export type StoredSettings = Pick<
  Bot,
  Exclude<keyof WorkingCopy, "modelKey"> | "modelProvider" | "modelId"
>;

/**
 * Missing text, model and level become empty strings, so an untouched field never differs from
 * itself. Half a model, such as a provider without an id, counts as none.
 */
export const workingCopyOf = (bot: StoredSettings): WorkingCopy => ({
  description: bot.description ?? "",
  instructions: bot.instructions ?? "",
  color: bot.color,
  avatarSet: resolveBotAvatarSet(bot.avatarSet),
  computerMode: bot.computerMode,
  autoSpeak: bot.autoSpeak,
  modelKey: bot.modelProvider && bot.modelId ? modelOptionKey(bot.modelProvider, bot.modelId) : "",
  thinkingLevel: bot.thinkingLevel ?? "",
});

/** What "bots/update" is to be sent: only what differs. The computer has a procedure of its own. */
export function changesOf(
  copy: WorkingCopy,
  bot: StoredSettings,
  models: ModelData | undefined,
): BotChanges {
  const stored = workingCopyOf(bot);
  const changes: BotChanges = {};
  // Both sides are trimmed: "Reads " edited to " Reads" is no change.
  const description = copy.description.trim();
  if (description !== stored.description.trim()) changes.description = description;
  if (copy.instructions !== stored.instructions) {
    changes.instructions = copy.instructions;
    // The text that the edit began from goes along, so that the server can refuse if its own has
    // changed since.
    changes.expectedInstructions = stored.instructions;
  }
  if (copy.color !== stored.color) changes.color = copy.color;
  if (copy.avatarSet !== stored.avatarSet) changes.avatarSet = copy.avatarSet;
  if (copy.autoSpeak !== stored.autoSpeak) changes.autoSpeak = copy.autoSpeak;

  const isOtherModel =
    resolvedModelKey(copy.modelKey, models) !== resolvedModelKey(stored.modelKey, models);
  if (isOtherModel) {
    const model = selectedModel(copy.modelKey, models);
    changes.modelProvider = model?.provider ?? null;
    changes.modelId = model?.modelId ?? null;
  }
  // Without the catalogue nobody knows which levels the model has, so the stored one stays.
  if (models && (isOtherModel || copy.thinkingLevel !== stored.thinkingLevel)) {
    // Another model always sends a level, even an unchanged one. With "low" chosen, a model that
    // has levels gets "low" and one without any gets null; an empty choice becomes null too.
    const canThink = thinkingLevelsOf(copy.modelKey, models).length > 0;
    changes.thinkingLevel = (canThink && copy.thinkingLevel) || null;
  }
  return changes;
}
