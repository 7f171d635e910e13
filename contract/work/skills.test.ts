/*
 * Checks when the texts given for a skill are enough to create or update it.
 */
import { expect, test } from "vitest";
import { CreateAgentSkillInput, UpdateAgentSkillInput } from "./skills.ts";

test.each([
  [{ content: "   " }, false],
  [{ content: "# Skill" }, true],
  [{ name: "n" }, false],
  [{ name: "n", description: " " }, false],
  [{ name: "n", description: "d" }, true],
])("a skill from %j", (input, accepted) => {
  // The issue points at content even when the description is what's missing.
  const { error } = CreateAgentSkillInput.safeParse(input);
  expect(error?.issues[0]?.path).toEqual(accepted ? undefined : ["content"]);
});

// An empty body differs from an absent one.
test("an update changes something, if only to an empty body", () => {
  expect(UpdateAgentSkillInput.safeParse({ skillId: "s" }).success).toBe(false);
  expect(UpdateAgentSkillInput.safeParse({ skillId: "s", body: "" }).success).toBe(true);
});
