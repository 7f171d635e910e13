/*
 * Tests the browser's `files` against a fake IndexedDB that can run full in two ways: by closing
 * its connection, or by aborting the transaction. The tests share the one imported `files`, so
 * each keeps to paths of its own. Most write through `files`, wait for `flush`, and then look at
 * what the fake has stored or at what `files` still lists.
 */
import { afterEach, expect, test, vi } from "vitest";
import { type FilePath, files } from "./files.web.ts";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The event comes a microtask later, so that the caller can first add its listener to the request
 * it gets back.
 */
function answer<Result>(result: Result) {
  const request = Object.assign(new EventTarget(), { result });
  queueMicrotask(() => request.dispatchEvent(new Event("success")));
  return request;
}

/** What the database gives back for a binary file. */
const handle = new Blob(["a handle"]);

/** There is little room. The database stays open, and refuses what it is given. */
let isOverQuota = false;

/** A browser's database. A full disk ends its connections, as in Chromium. */
function fakeDatabase() {
  const stored = new Map<string, object>();
  let isFull = false;
  function transaction(this: EventTarget) {
    // Changes only gather here until `commit`, so a transaction that fails leaves `stored` as it
    // was.
    const changes: (() => void)[] = [];
    const ended = Object.assign(new EventTarget(), {
      objectStore: () => ({
        getAll: () => answer([...stored.values()]),
        // Whatever was written, `data` comes back as `handle`. That tells a blob read from the
        // database from one kept in memory.
        get: (path: string) => answer({ ...stored.get(path), data: handle }),
        put: (record: { path: string }) => changes.push(() => stored.set(record.path, record)),
        delete: (path: string) => changes.push(() => stored.delete(path)),
      }),
      commit: () => {
        // `this` is the database on which `transaction` was called. It closes, and the transaction
        // itself reports neither "complete" nor "abort".
        if (isFull) return queueMicrotask(() => this.dispatchEvent(new Event("close")));
        if (!isOverQuota) for (const change of changes) change();
        const outcome = new Event(isOverQuota ? "abort" : "complete");
        return queueMicrotask(() => ended.dispatchEvent(outcome));
      },
    });
    return ended;
  }

  function open() {
    // Opening anew fails as well until `setFull(false)`. The message is the one that the first
    // test expects from `flush`.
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
  // Neither this removal nor the write after it gets through, which is why "documents/old" is
  // still stored below.
  files.remove("documents/old");
  files.writeText("documents/new", "a list");
  await expect(files.flush("documents/new")).rejects.toThrow("No room");
  expect([...stored.keys()]).toEqual(["documents/old"]);

  setFull(false);
  // This write has nothing to do with the two refused changes, yet has to bring both along. No
  // `flush` is awaited here, hence the `waitFor`.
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
      /**
       * Both cases fail in the same way but for this name, which alone decides whether the file
       * still exists afterwards.
       */
      error = new DOMException("", name);
      readAsDataURL = () => queueMicrotask(() => this.dispatchEvent(new Event("error")));
    },
  );
  files.writeBase64("documents/picture", "YQ==");
  await expect(files.readBase64("documents/picture")).rejects.toMatchObject({ name });
  expect(files.exists("documents/picture")).toBe(isThere);
});

test("a file that is stored is no longer held in memory", async () => {
  fakeDatabase();
  const shown = vi.spyOn(URL, "createObjectURL");
  files.writeBase64("documents/photo", "YQ==");
  await files.flush("documents/photo");
  files.address("documents/photo");
  expect(shown).toHaveBeenCalledExactlyOnceWith(handle);
});

/**
 * Four characters of base64 make three bytes, so 21 megabytes are 7,000,000 repeats. The clock
 * moves on a second with each call, which gives the files an order of use.
 */
async function write(path: FilePath, megabytes: number) {
  vi.advanceTimersByTime(1000);
  files.writeBase64(path, "AAAA".repeat((megabytes * 1_000_000) / 3));
  files.writeText(`${path}.json`, "whose it is");
  await files.flush(path);
}

/**
 * Gives the bare names: "cache/copies/one.png" becomes "one", while "one.png.json" doesn't match
 * and is left out.
 */
const left = () =>
  files.list("cache/copies").flatMap(({ path }) => path.match(/([^/]+)\.(png|mp3)$/)?.[1] ?? []);

test("in the cache, the files that were used longest ago give way to new ones", async () => {
  fakeDatabase();
  // Only `Date` is faked. Real timers keep running, which `vi.waitFor` needs.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 86_400_000 });
  await write("cache/copies/from a fast clock.png", 21);
  // Back by a day, so the file just written bears a time in the future. It must not outlast the
  // others for that.
  vi.setSystemTime(Date.now() - 86_400_000);
  await write("documents/outbox/photo.png", 21);
  await write("cache/copies/sound.mp3", 1);
  files.address("cache/copies/sound.mp3"); // it may be played again
  for (const name of ["one", "two", "three"]) await write(`cache/copies/${name}.png`, 21);
  vi.advanceTimersByTime(60_000);
  files.address("cache/copies/one.png");
  for (const name of ["four", "five"]) await write(`cache/copies/${name}.png`, 21);
  // What remains is 1 + 3 × 21 = 64 megabytes. "one" is older than "two" and "three", but was used
  // again after them.
  expect(left()).toEqual(["sound", "one", "four", "five"]);

  await write("cache/copies/huge.png", 60);
  expect(left()).toHaveLength(5); // the others may still be on their way to the screen
  vi.advanceTimersByTime(60_000);
  // A minute later, a small write elsewhere is enough to clear the pictures. The sound stays,
  // though it was used longest ago.
  files.writeText("cache/chat", "hello");
  expect(left()).toEqual(["sound", "huge"]);

  isOverQuota = true;
  files.writeText("documents/message", "hello");
  const isStored = files.flush("documents/message");
  // The refused write makes "huge" give way first. Only then does the fake accept changes again,
  // and the same `flush` must still succeed.
  await vi.waitFor(() => expect(left()).toEqual(["sound"]));
  isOverQuota = false; // a little late, as in a browser
  await isStored;

  for (let index = 0; index < 250; index++) await write(`cache/copies/${index}.png`, 0.000_003);
  // These files are tiny, so here it is their number that counts: 200 of the 250 stay.
  expect(left()).toHaveLength(201); // with the sound
  expect(files.exists("documents/outbox/photo.png")).toBe(true);
});
