import { expect, test, vi } from "vitest";
import { files } from "./files.web.ts";

function answer<Result>(result: Result) {
  const request = Object.assign(new EventTarget(), { result });
  queueMicrotask(() => request.dispatchEvent(new Event("success")));
  return request;
}

/** A browser's database. A full disk ends its connections, as in Chromium. */
function fakeDatabase() {
  const stored = new Map<string, unknown>();
  let isFull = false;
  function transaction(this: EventTarget) {
    const changes: (() => void)[] = [];
    const ended = Object.assign(new EventTarget(), {
      objectStore: () => ({
        getAll: () => answer([...stored.values()]),
        put: (record: { path: string }) => changes.push(() => stored.set(record.path, record)),
        delete: (path: string) => changes.push(() => stored.delete(path)),
      }),
      commit: () => {
        if (isFull) return queueMicrotask(() => this.dispatchEvent(new Event("close")));
        for (const change of changes) change();
        return queueMicrotask(() => ended.dispatchEvent(new Event("complete")));
      },
    });
    return ended;
  }

  function open() {
    if (isFull) throw new DOMException("No room", "QuotaExceededError");
    return answer(Object.assign(new EventTarget(), { transaction }));
  }
  vi.stubGlobal("indexedDB", { open });
  return { stored, setFull: (full: boolean) => (isFull = full) };
}

test("what a full disk has refused is taken along by the next change for which there is room", async () => {
  const { stored, setFull } = fakeDatabase();
  await files.ready();
  files.writeText("documents/old", "a secret");
  await files.flush("documents/old");
  setFull(true);
  files.remove("documents/old");
  files.writeText("documents/new", "a list");
  await expect(files.flush("documents/new")).rejects.toThrow("No room");
  expect([...stored.keys()]).toEqual(["documents/old"]);

  setFull(false);
  files.writeText("cache/other", "anything");
  await vi.waitFor(() =>
    expect([...stored.keys()].toSorted()).toEqual(["cache/other", "documents/new"]),
  );
});

test.each([
  ["that the browser has lost is gone", "NotFoundError", false],
  ["that can't be read now stays", "NotReadableError", true],
])("a file %s", async (_, name, isThere) => {
  fakeDatabase();
  vi.stubGlobal(
    "FileReader",
    class extends EventTarget {
      error = new DOMException("", name);
      readAsDataURL = () => queueMicrotask(() => this.dispatchEvent(new Event("error")));
    },
  );
  files.writeBase64("documents/picture", "YQ==");
  await expect(files.readBase64("documents/picture")).rejects.toMatchObject({ name });
  expect(files.exists("documents/picture")).toBe(isThere);
});
