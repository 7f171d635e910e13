/*
 * Checks that `buildRouter` merges handlers which share a group, and throws an error naming the
 * procedure when two of them supply the same one.
 */
import { expect, test } from "vitest";
import { appContract } from "#contract/catalogue/app-contract.ts";
import { buildRouter } from "./implement.ts";

const list = { routines: { list: () => [] } };
const mentions = { routines: { listForMentions: () => [] } };

test("files may share a group, but not a procedure", () => {
  expect(() => buildRouter(appContract, list, mentions)).not.toThrow();
  expect(() => buildRouter(appContract, list, mentions, list)).toThrow('"routines/list"');
});
