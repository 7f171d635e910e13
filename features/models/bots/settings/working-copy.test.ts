/*
 * Checks which fields an edit sends to the server, and which thinking levels a model offers. The
 * stored bot spells its provider and model differently from the keys in the edits, so the cases
 * also show that another spelling is no change. No service is needed: plain data goes in and the
 * result is compared whole, so an extra field fails a test too.
 */
import { expect, test } from "vitest";
import type { BotChanges } from "#client/chats/chat-operations.ts";
import { type ModelData, thinkingLevelsOf } from "./bot-model.ts";
import { changesOf, type StoredSettings, type WorkingCopy, workingCopyOf } from "./working-copy.ts";

const azure = { provider: "azure-openai-responses", billing: "" };
const models: ModelData = {
  me: { defaultProvider: azure.provider, defaultModel: "plain" },
  catalog: [
    { ...azure, id: "deep-2", label: "Deep 2", thinkingLevels: ["off", "low", "high"] },
    { ...azure, id: "plain", label: "Plain" },
  ],
  credentials: [],
};

/** Its provider and its model are stored in forms that have been replaced since. */
const bot: StoredSettings = {
  color: "#3EC5A8",
  computerMode: "team",
  autoSpeak: false,
  instructions: "Be brief",
  description: "Reads ",
  modelProvider: azure.provider,
  modelId: "Deep_2",
  thinkingLevel: "low",
};

/**
 * Null in both fields takes the bot back to the space's default model.
 */
const toDefault = { modelProvider: null, modelId: null };

// Each row is an edit and the whole request expected from it. The second sends nothing: the model
// is the same, the description differs only in outer spaces, and the computer mode isn't sent this
// way. "Rhyme " keeps its space, as instructions aren't trimmed. "plain" lists no thinking levels,
// so moving to it clears "low".
test.each<[Partial<WorkingCopy>, BotChanges]>([
  [{}, {}],
  [{ modelKey: "azure::deep-2", description: " Reads", computerMode: "dedicated" }, {}],
  [{ avatarSet: "tovela" }, { avatarSet: "tovela" }],
  [
    { color: "#fff", autoSpeak: true, description: " Writes " },
    { color: "#fff", autoSpeak: true, description: "Writes" },
  ],
  [{ instructions: "Rhyme " }, { instructions: "Rhyme ", expectedInstructions: "Be brief" }],
  [{ thinkingLevel: "high" }, { thinkingLevel: "high" }],
  [{ thinkingLevel: "" }, { thinkingLevel: null }],
  [{ modelKey: "" }, { ...toDefault, thinkingLevel: null }],
  [{ modelKey: "azure::plain" }, { modelProvider: "azure", modelId: "plain", thinkingLevel: null }],
])("the edit %o sends %o", (edits, sent) => {
  expect(changesOf({ ...workingCopyOf(bot), ...edits }, bot, models)).toEqual(sent);
});

test("without the model data, the thinking level is never sent", () => {
  const copy: WorkingCopy = { ...workingCopyOf(bot), modelKey: "", thinkingLevel: "" };
  // The level went from "low" to empty, yet only the model fields are sent.
  expect(changesOf(copy, bot, undefined)).toEqual(toDefault);
});

test("a connection's thinking levels hold over the catalogue's, and none is off", () => {
  expect(thinkingLevelsOf("azure::Deep_2", models)).toEqual(["low", "high"]);
  const own = { id: "c", provider: azure.provider, label: "", hasKey: true, isDefault: true };
  const credentials: ModelData["credentials"] = [
    { ...own, modelId: "plain", thinkingLevels: ["off", "max"] },
  ];
  // The empty key leads to the default connection, whose own list replaces that of "plain", and
  // "off" is dropped from it.
  expect(thinkingLevelsOf("", { ...models, credentials })).toEqual(["max"]);
});
