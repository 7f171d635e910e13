/*
 * Checks that merging an answer into what is shown keeps the identity of equal parts, yet gives
 * exactly the answer's contents.
 */
import { expect, test } from "vitest";
import { identitySourceField, preserveIdentitySource } from "#shared/text/identity-source.ts";
import { retainInboxValue } from "./retain-inbox-value.ts";

const inbox = () => ({
  bots: [
    { id: "a", name: "Ada", unread: false },
    { id: "m", name: "Milo", unread: false },
  ],
  groups: [{ id: "g", members: [{ name: "Ada" }, { name: "Milo" }] }],
});

test("an equal answer changes nothing, a changed bot only what holds it", () => {
  const shown = inbox();
  expect(retainInboxValue(shown, inbox())).toBe(shown);

  const answer = inbox();
  answer.bots[1]!.unread = true;
  // Milo now comes first, so Ada at index 1 can keep her object only if bots are matched by id,
  // not by place.
  answer.bots.reverse();
  const next = retainInboxValue(shown, answer);
  expect(next).toEqual(answer);
  expect(next.bots[1]).toBe(shown.bots[0]);
  expect(next.groups).toBe(shown.groups);
  expect(retainInboxValue(next, answer)).toBe(next);
  // The answer was last merged into another value, so that remembered result must not be reused
  // here.
  expect(retainInboxValue(shown, answer)).toEqual(answer);
});

// With undefined fields the key counts and values agree, so only the check for an own key tells
// them apart. `toStrictEqual` is needed to see that.
test.each<[unknown, unknown]>([
  [{ a: 1 }, { b: 1 }],
  [{ a: undefined }, { b: undefined }],
  [{ a: 1, b: 2 }, { a: 1 }],
  [[1, 2], [1]],
  [
    [{ name: "Ada" }, { name: "Milo" }],
    [{ name: "Milo" }, { name: "Ada" }],
  ],
  [null, {}],
  [undefined, {}],
  [{}, null],
])("%j becomes %j", (previous, next) => {
  expect(retainInboxValue(previous, next)).toStrictEqual(next);
});

test("a name keeps what the server stored behind it", () => {
  const stored = { id: "b", name: "__bot_1__", unread: true };
  const displayed = preserveIdentitySource(stored, { ...stored, name: "Bot" });
  const next = retainInboxValue({ ...displayed, unread: false }, displayed);
  expect(identitySourceField(next, "name")).toBe("__bot_1__");
});
