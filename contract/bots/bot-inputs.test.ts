/*
 * Pins down what the bot input schemas accept, default and refuse, and how
 * normalizeCreateBotProfile shortens a profile. Refusals are matched by path and message, so
 * rewording a message breaks these tests.
 */
import { expect, test } from "vitest";
import {
  CreateBotInput,
  normalizeCreateBotProfile,
  ReorderBotsInput,
  UpdateBotInput,
} from "./bot-inputs.ts";

test("a new bot needs only a name", () => {
  expect(CreateBotInput.parse({ name: " A " })).toEqual({
    name: "A",
    title: "",
    description: "",
    instructions: "",
    notifyOnFinish: true,
    computerMode: "team",
  });
  expect(CreateBotInput.safeParse({ name: "  " }).success).toBe(false);
});

// Undefined means untouched and null means cleared, so a pair with one of each is refused just
// like a half-set pair.
test.each([
  [undefined, undefined, true],
  [null, null, true],
  ["p", "m", true],
  [undefined, "m", false],
  [undefined, null, false],
  ["p", undefined, false],
  [null, undefined, false],
  [null, "m", false],
  ["p", null, false],
])("the model choice %s / %s", (modelProvider, modelId, accepted) => {
  const { error } = UpdateBotInput.safeParse({ botId: "b", modelProvider, modelId });
  const message = "Model provider and model id must both be set or both cleared";
  expect(error?.issues ?? []).toMatchObject(accepted ? [] : [{ path: ["modelId"], message }]);
});

test("an order names each bot once", () => {
  expect(ReorderBotsInput.safeParse({ botIds: [] }).success).toBe(false);
  expect(ReorderBotsInput.safeParse({ botIds: ["a", "a"] }).error?.issues).toMatchObject([
    { path: ["botIds"], message: "botIds must be distinct" },
  ]);
});

test("a new bot's instructions keep more of the description than the description", () => {
  // The name's leading space is trimmed before the cut, so all 80 characters kept are letters. The
  // 25,000 characters of description exceed both limits, which shows each cut.
  const profile = { name: ` ${"n".repeat(100)}`, title: " t ", description: "d".repeat(25_000) };
  const { name, title, description, instructions } = normalizeCreateBotProfile(profile);
  expect([name.length, title, description.length, instructions.length]).toEqual([
    80,
    "t",
    4000,
    20_000,
  ]);
});
