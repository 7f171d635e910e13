/*
 * Checks the naming, creation, update and reordering inputs of groups without a server. The name
 * cases probe the cut at the length limit.
 */
import { expect, test } from "vitest";
import {
  CreateGroupInput,
  defaultGroupName,
  ReorderChatsInput,
  UpdateGroupInput,
} from "./groups.ts";

// The expected values fit a limit of 80 UTF-16 units: 78 letters plus ", " fill it and lose the
// space, while 79 letters plus an emoji would keep half a surrogate pair, which is dropped.
test.each([
  [["Ada", "Bo"], "Ada, Bo"],
  [[], ""],
  [["a".repeat(79), "Bo"], `${"a".repeat(79)},`],
  [["a".repeat(78), "Bo"], `${"a".repeat(78)},`],
  [[`${"a".repeat(79)}🙂`], "a".repeat(79)],
])("the name of a group of %j", (names, expected) => {
  expect(defaultGroupName(names)).toBe(expected);
});

test("a group has two to ten different bots", () => {
  const accepted = [["a"], ["a", "a"], ["a", "b"], "abcdefghijk".split("")].map(
    (botIds) => CreateGroupInput.safeParse({ name: "G", botIds }).success,
  );
  expect(accepted).toEqual([false, false, true, false]);
  // Unlike botIds, expectedBotIds may repeat an id or hold fewer than two.
  const update = { groupId: "g", expectedBotIds: ["a", "a"] };
  expect(UpdateGroupInput.parse(update)).toEqual(update);
});

test("an order of chats holds each once; a bot and a group may share an id", () => {
  const [bot, group] = [
    { kind: "bot", id: "1" },
    { kind: "group", id: "1" },
  ];
  expect(ReorderChatsInput.safeParse({ chats: [bot, group] }).success).toBe(true);
  expect(ReorderChatsInput.safeParse({ chats: [bot, bot] }).error?.issues).toMatchObject([
    { path: ["chats"], message: "chats must be distinct" },
  ]);
});
