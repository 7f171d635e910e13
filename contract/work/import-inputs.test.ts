/*
 * Checks the defaults of an import request, some fields that it refuses, and the limit on the
 * number of skills.
 */
import { expect, test } from "vitest";
import { AgentImportCreateInput, AgentImportPreviewInput } from "./import-inputs.ts";

const files = [{ path: "a.md", content: "" }];
const selection = { instructions: [], memory: [], skills: [] };

test("without more, everything but secrets goes into a new bot", () => {
  expect(AgentImportCreateInput.parse({ files, selection })).toMatchObject({
    destination: { kind: "new" },
    includeSecrets: false,
    computerMode: "team",
    selection: { model: false, apiKeys: [] },
  });
});

// Each case breaks one rule: an existing destination without its bot, a key that trims to 7
// characters where 8 are needed, a memory destination outside the enum, and an unknown field.
test.each([
  { destination: { kind: "existing" } },
  { importKey: " 1234567 " },
  { selection: { ...selection, memory: [{ id: "m", destination: "user" }] } },
  { other: true },
])("%j is refused", (fields) => {
  expect(AgentImportCreateInput.safeParse({ files, selection, ...fields }).success).toBe(false);
});

// The number of keys in the record counts, even when each list is empty.
test.each([
  [500, true],
  [501, false],
])("the files of %i skills", (length, accepted) => {
  const skillFiles = Object.fromEntries(
    Array.from({ length }, (_, index) => [`${index}/SKILL.md`, []]),
  );
  expect(AgentImportPreviewInput.safeParse({ files, skillFiles }).success).toBe(accepted);
});
