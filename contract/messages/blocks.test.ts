/*
 * Exercises the union of message blocks where its rules are easy to break: the shared row limit of
 * charts, lower bounds on counts, optional parts that are dropped when broken, and credentials
 * bound to an origin. Small builders make a block that differs only in the value under test.
 */
import { expect, test } from "vitest";
import { MessageBlock } from "./blocks.ts";

const rows = (count: number) => Array.from({ length: count }, () => ({}));
const chart = (data: number, spec: Record<string, unknown>) => ({
  kind: "chart",
  name: "Sales",
  spec,
  data: rows(data),
});
const steps = (count: number) => ({ kind: "steps", steps: [{ label: "Read", count }] });
const ask = (credential: object) => ({ kind: "ask", text: "Key?", credential });
const handoff = (hop: number) => ({
  kind: "handoff",
  fromBotId: "a",
  toBotId: "b",
  text: "",
  hop,
});

test("its kinds can be listed, each once", () => {
  // Reads `shape` from every option, so each block in the union has to remain an object schema
  // with a literal `kind`.
  const kinds = MessageBlock.options.map((option) => option.shape.kind.value);
  expect(kinds).toContain("text");
  expect(kinds).toEqual([...new Set(kinds)]);
});

// Both charts reach exactly 5000 rows: 3000 + 2000, and 4990 + 10. In the second, the marks 1,
// null and `{ data: 3 }` count for nothing and don't cause an error.
test.each([
  ["an unknown kind", { kind: "dance", text: "" }, false],
  ["a step that never ran", steps(0), false],
  ["a step that ran", steps(1), true],
  ["a handoff that isn't one", handoff(0), false],
  ["a handoff", handoff(1), true],
  ["a child bot without id", { kind: "child_bot", botId: "", name: "", status: "created" }, true],
  ["an image without artifact", { kind: "image", artifactId: "", mimeType: "", name: "" }, false],
  ["an ask dismissed by no", { kind: "ask", text: "?", dismissed: false }, false],
  ["rows in data and spec", chart(3000, { data: rows(2000) }), true],
  ["marks of any form", chart(4990, { marks: [1, null, { data: rows(10) }, { data: 3 }] }), true],
])("%s", (_, block, valid) => {
  expect(MessageBlock.safeParse(block).success).toBe(valid);
});

// Each chart has 5001 rows in all, 3000 + 2001 and 4990 + 6 + 5, though no single list is over the
// limit. The path is empty because the check belongs to the whole chart.
test.each([
  ["spec", chart(3000, { data: rows(2001) })],
  ["marks", chart(4990, { marks: [{ data: rows(6) }, { data: rows(5) }] })],
])("counts the rows of a chart's %s", (_, block) => {
  const issues = MessageBlock.safeParse(block).error?.issues;
  expect(issues).toMatchObject([{ message: "Chart data exceeds the 5,000-row limit", path: [] }]);
});

test("a broken canvas or approval doesn't take the block with it", () => {
  const file = { kind: "file", artifactId: "a", mimeType: "text/html", name: "Plan", size: 1 };
  const canvas = { title: "", familyId: "f", version: 1 };
  // The empty title makes the canvas invalid. `toStrictEqual` also fails on a `canvas` key holding
  // undefined, so the key itself must be gone.
  expect(MessageBlock.parse({ ...file, canvas })).toStrictEqual(file);

  const question = { kind: "ask", text: "Allow?", approvalEffectId: "e" };
  // 253 characters is the longest site that passes; with one more, the approval is dropped and the
  // question stays.
  const approval = { kind: "site", site: "a".repeat(253) };
  expect(MessageBlock.parse({ ...question, approval })).toEqual({ ...question, approval });
  expect(
    MessageBlock.parse({ ...question, approval: { kind: "site", site: "a".repeat(254) } }),
  ).toStrictEqual(question);
});

test("a credential may go to a private host without encryption, a login may not", () => {
  const credential = { name: "hub", origin: "http://192.168.1.4" };
  expect(MessageBlock.safeParse(ask({ ...credential, auth: { type: "bearer" } })).success).toBe(
    true,
  );
  const login = MessageBlock.safeParse(ask({ ...credential, auth: { type: "login" } }));
  // Looks for this message among all the issues, so others may stand beside it.
  expect(login.error?.issues.map((issue) => issue.message)).toContain(
    "Website logins require an HTTPS origin",
  );
});
