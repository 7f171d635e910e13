/*
 * Tries the path rule on accepted and refused names, then the limits that apply to an upload as a
 * whole.
 */
import { expect, test } from "vitest";
import { AgentImportFilesSchema, isAgentImportPath } from "./import-files.ts";

test.each([
  ["README.MD", true],
  ["a/b/c.md", true],
  [".env", true],
  ["home/cron/jobs.json", true],
  ["a/b/.env", false],
  [".ENV", false],
  ["notes.txt", false],
  ["/a.md", false],
  ["C:/a.md", false],
  ["a\\b.md", false],
  ["a\0.md", false],
  ["a//b.md", false],
  ["./a.md", false],
  ["a/../b.md", false],
  ["../.env", false],
])("%j", (path, accepted) => {
  expect(isAgentImportPath(path)).toBe(accepted);
});

test("an upload says all that is wrong with it", () => {
  const content = "x".repeat(100_000);
  // 40 files of 100,000 characters make exactly 4,000,000, the largest total allowed. One more
  // character in a second "0.md" breaks both the total and the uniqueness rule, and both messages
  // must appear.
  const files = Array.from({ length: 40 }, (_, index) => ({ path: `${index}.md`, content }));
  expect(AgentImportFilesSchema.safeParse(files).success).toBe(true);
  const { error } = AgentImportFilesSchema.safeParse([...files, { path: "0.md", content: "x" }]);
  expect(error?.issues.map(({ message }) => message)).toEqual([
    "The files are too large to import.",
    "Each file can be sent once.",
  ]);
});
