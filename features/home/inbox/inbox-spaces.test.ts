/*
 * Checks what deleting a space does to the selection, with `fetch` replaced by a fixed answer.
 * Each test starts with "old" selected, and `refresh` just counts the reloads.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { selectedSpaceId, setSelectedSpace } from "#client/session/space.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { removeInboxSpace } from "./inbox-spaces.ts";

const refresh = vi.fn<() => Promise<void>>(async () => {});

beforeEach(() => {
  refresh.mockClear();
  setSelectedSpace("old");
});
// Restoring mocks doesn't undo a stubbed global, so `fetch` needs a call of its own.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function answerWith(status: number) {
  const json = status === 200 ? { ok: true, activeSpaceId: "next" } : { message: "In use" };
  vi.stubGlobal("fetch", async () => Response.json({ json }, { status }));
}

test("the server's choice follows a deleted space, and no other", async () => {
  answerWith(200);
  expect(await removeInboxSpace("another", refresh)).toBeNull();
  expect(selectedSpaceId()).toBe("old");
  expect(await removeInboxSpace("old", refresh)).toBeNull();
  expect(selectedSpaceId()).toBe("next");
  // One reload for each deletion, whether or not the selection moved.
  expect(refresh).toHaveBeenCalledTimes(2);
});

const fail = () => Promise.reject(new Error("full"));

test("a choice that can't be stored is named, so that it can be tried again", async () => {
  answerWith(200);
  // With both ways of storing blocked, selecting the space and the fallback after it fail alike.
  // The id "next" is returned instead of null, and the inbox is still loaded once.
  vi.spyOn(secureStore, "write").mockImplementation(fail);
  vi.spyOn(secureStore, "remove").mockImplementation(fail);
  expect(await removeInboxSpace("old", refresh)).toBe("next");
  expect(refresh).toHaveBeenCalledOnce();
});

test("a space that the server keeps stays selected", async () => {
  answerWith(409);
  // The refusal is thrown before the selection is looked at, so nothing moves and nothing is
  // reloaded.
  await expect(removeInboxSpace("old", refresh)).rejects.toThrow("In use");
  expect(selectedSpaceId()).toBe("old");
  expect(refresh).not.toHaveBeenCalled();
});
