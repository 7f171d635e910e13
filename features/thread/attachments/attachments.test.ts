/*
 * Runs the real sources and the real store of pending attachments against mocked pickers and a
 * mocked scaler. A test puts files into `device.chosen` through `pick`, then compares the names,
 * the notice and `device.read`, the log of the files whose content was asked for. The last test
 * leaves the store aside and drives `createDropTargets` with a fake receiver.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ATTACHMENT_MAX_COUNT } from "#contract/messages/attachments.ts";
import type { DropLimits, FileDrop } from "#platform/pickers/file-drop.ts";
import type { ChosenPhoto } from "#platform/pickers/pickers.ts";
import type { ScaleImage } from "#platform/pickers/scale-image.ts";
import {
  pickDocuments,
  pickFromLibrary,
  readDroppedFiles,
  takePhoto,
} from "./attachment-sources.ts";
import { createDropTargets } from "./drop-targets.ts";
import { createPendingAttachments } from "./pending-attachments.ts";

const MIB = 1024 * 1024;
const tooMany = `max ${ATTACHMENT_MAX_COUNT} attachments`;
/**
 * Vitest moves `vi.mock` above the imports, so the state that the mocked pickers share with the
 * tests has to be hoisted as well.
 */
const device = vi.hoisted(() => ({ chosen: new Array<ChosenPhoto>(), read: new Array<string>() }));

vi.mock("#platform/pickers/pickers.ts", () => ({
  pickers: {
    photos: async () => device.chosen,
    documents: async () => device.chosen,
    camera: async () => "denied",
    interrupted: async () => [],
  },
}));
// The scaled file is named after the size that was asked for, so its preview address and the read
// log show which dimensions `prepareImage` worked out.
vi.mock("#platform/pickers/scale-image.ts", (): { scaleImage: ScaleImage } => ({
  async scaleImage(uri, { width, height }) {
    if (uri.startsWith("broken")) throw new Error("can't decode");
    return file(`${width}x${height}`);
  },
}));

/**
 * `size` is only what the picker claims: any size but 0 yields the same four characters, which
 * decode to 3 bytes. So a 10 MiB file costs no memory here. A read is logged before it can fail,
 * and "locked" stands for a file that can't be read.
 */
function file(name: string, size = 3, [width, height] = [10, 10]): ChosenPhoto {
  async function readBase64() {
    device.read.push(name);
    if (name === "locked") throw new Error("EACCES");
    return size === 0 ? "" : "AAAA";
  }
  return { uri: name, name, size, readBase64, pixels: async () => ({ width, height }) };
}

let pending = createPendingAttachments();
const names = () => pending.read().files.map(({ name }) => name);

/**
 * A source that calls its picker at once gets this list before `pick` returns, so a second pick
 * may replace `device.chosen` while the first is still under way.
 */
function pick(source: typeof pickDocuments, ...chosen: ChosenPhoto[]) {
  device.chosen = chosen;
  return pending.add(source, "ada", 10 * MIB);
}

beforeEach(() => {
  pending = createPendingAttachments();
  device.read = [];
});

// The film is refused by its claimed size of 12 MiB and never read, while files of exactly 10 MiB
// pass. Files "0" and up fill the message, so the first one refused by count is named after the
// maximum itself.
test("of fifty large files only those that are taken are read", async () => {
  const many = Array.from({ length: 50 }, (_, index) => file(`${index}`, 10 * MIB));
  await pick(pickDocuments, file("film", 12 * MIB), ...many);
  expect(names()).toEqual(many.slice(0, ATTACHMENT_MAX_COUNT).map(({ name }) => name));
  expect(device.read).toEqual(names());
  const skipped = `Skipped film (over 10 MiB), ${ATTACHMENT_MAX_COUNT} (${tooMany}), `;
  expect(pending.read().notice?.startsWith(skipped)).toBe(true);
  // A pick that chooses nothing still clears the notice of the one before.
  await pick(pickDocuments);
  expect(pending.read().notice).toBeNull();
});

test("an empty file, which the server would refuse, is left out and named", async () => {
  await pick(pickDocuments, file("blank", 0), file("a"));
  expect(names()).toEqual(["a"]);
  expect(pending.read().notice).toBe("Skipped blank (empty file)");
});

// With room for four, the first pick shows its three files as soon as they are chosen. The second
// then counts three as held, takes its own "0" and refuses "1" and "2". Equal names don't clash,
// since files are matched by id.
test("two picks at once add no more than one may", async () => {
  const most = Array.from({ length: ATTACHMENT_MAX_COUNT - 1 }, (_, index) => file(`${index}`));
  await Promise.all([pick(pickDocuments, ...most), pick(pickDocuments, ...most)]);
  expect(names()).toEqual([...most.map(({ name }) => name), "0"]);
  expect(pending.read().notice).toMatch(`Skipped 1 (${tooMany})`);
});

test("a file is shown while it is read, and one that is removed meanwhile stays away", async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  const slow = { ...file("slow"), readBase64: () => promise };
  const picking = pick(pickDocuments, file("a"), slow);
  // Both are placeholders at this point: the store gets the contents only when the whole pick has
  // ended.
  await vi.waitFor(() => expect(names()).toEqual(["a", "slow"]));
  pending.setFiles((files) => files.slice(1));
  resolve("AAAA");
  await picking;
  expect(pending.read().files).toMatchObject([{ name: "slow", contentBase64: "AAAA" }]);
});

// At first "blank", "a", "b" and "c" are shown. When "blank" turns out empty, "d" moves into its
// place. In the second pick "slow", "blank", "a" and "b" are shown and then sent, so "c", which
// was read as a replacement, finds no shown file left to join and is reported instead.
test("a fifth file takes the place of an empty one, but never joins the next message", async () => {
  const chosen = [file("blank", 0), file("a"), file("b"), file("c"), file("d")];
  await pick(pickDocuments, ...chosen);
  expect(names()).toEqual(["a", "b", "c", "d"]);

  pending.setFiles([]);
  const { promise, resolve } = Promise.withResolvers<string>();
  const picking = pick(pickDocuments, { ...file("slow"), readBase64: () => promise }, ...chosen);
  await vi.waitFor(() => expect(names()).toHaveLength(ATTACHMENT_MAX_COUNT));
  pending.setFiles([]); // they are sent
  resolve("AAAA");
  await picking;
  expect(names()).toEqual([]);
  expect(pending.read().notice).toContain(`c (${tooMany})`);
});

// The slow pick began with no notice. It finds another one at its end, and having skipped nothing
// itself, it must not clear that.
test("what a pick has left out stays named when an earlier one ends later", async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  const picking = pick(pickDocuments, { ...file("slow"), readBase64: () => promise });
  await vi.waitFor(() => expect(names()).toEqual(["slow"]));
  await pick(pickDocuments, file("blank", 0));
  resolve("AAAA");
  await picking;
  expect(pending.read().notice).toBe("Skipped blank (empty file)");
});

test("a refused camera is named, and a file that can't be read, which takes no other away", async () => {
  await pick(takePhoto);
  expect(pending.read()).toEqual({ files: [], notice: "Skipped Camera (permission denied)" });
  // The failed read becomes a skipped file instead of rejecting the queue, so "b" is still read
  // after it.
  await pick(pickDocuments, file("a"), file("locked"), file("b"));
  expect(names()).toEqual(["a", "b"]);
  expect(pending.read().notice).toBe("Skipped locked (permission denied)");
});

test("files that left while the dialog was open don't count", async () => {
  const four = Array.from({ length: ATTACHMENT_MAX_COUNT }, (_, index) => file(`${index}`));
  await pick(pickDocuments, ...four);
  const { promise, resolve } = Promise.withResolvers<void>();
  // This source stands for an open dialog. It was handed a count of four, yet the room must be
  // worked out from `countHeld` after the dialog closes, when the message is empty.
  const picking = pick(async (...limits) => {
    await promise;
    return pickDocuments(...limits);
  }, file("next"));
  pending.setFiles([]);
  resolve();
  await picking;
  expect(names()).toEqual(["next"]);
  expect(pending.read().notice).toBeNull();
});

// The last column is both the preview address and the one file that is read. 4000 × 3000 is scaled
// by 1600 / 4000 = 0.4 to 1600 × 1200. A photo that fits, a GIF and one that fails to scale keep
// their name and content.
test.each([
  ["wide.png", 4000, 3000, "wide.png", "image/png", "1600x1200"],
  ["tall.jpeg", 3000, 4000, "tall.jpg", "image/jpeg", "1200x1600"],
  ["other.heic", 3200, 3200, "other.jpg", "image/jpeg", "1600x1600"],
  ["fits.jpeg", 1600, 1200, "fits.jpeg", "image/jpeg", "fits.jpeg"],
  ["moving.gif", 4000, 3000, "moving.gif", "image/gif", "moving.gif"],
  ["broken.png", 4000, 3000, "broken.png", "image/png", "broken.png"],
])("the photo %s of %i × %i goes as %s", async (picked, width, height, name, mimeType, read) => {
  await pick(pickFromLibrary, file(picked, 3, [width, height]));
  expect(pending.read().files).toMatchObject([{ name, mimeType, previewUri: read }]);
  expect(device.read).toEqual([read]);
});

// The original claims 20 MiB against a limit of 10 MiB. Only the scaled file, which claims 3
// bytes, is measured.
test("a photo over the limit is taken when it fits after scaling", async () => {
  await pick(pickFromLibrary, file("big.jpg", 20 * MIB, [8000, 6000]));
  expect(names()).toEqual(["big.jpg"]);
});

// "fifth" was refused before any reading, so it comes first in the notice. The preview holds the
// content itself because the dropped file is released afterwards.
test("a drop names what could not be taken", async () => {
  const drop = { files: [file("locked"), file("a.png")], skipped: ["fifth"] };
  await pick((...limits) => readDroppedFiles(drop, ...limits));
  expect(pending.read()).toMatchObject({
    files: [{ name: "a.png", previewUri: "data:image/png;base64,AAAA" }],
    notice: `Skipped fifth (${tooMany}), locked (permission denied)`,
  });
});

test("a drop goes to the chat in which it began, or is released unread", async () => {
  const log: string[] = [];
  let heard: { start: () => void; finish: (drop: FileDrop) => void } | undefined;
  const addDropTarget = createDropTargets({
    setDropTarget() {},
    release: async (uri) => void log.push(`released ${uri}`),
    listen(start, finish) {
      heard = { start, finish };
      return () => (heard = undefined);
    },
  });
  function open(key: string, enabled = true) {
    const limits: DropLimits = { enabled, maxBytes: MIB, maxFiles: 4 };
    return addDropTarget(
      key,
      async ({ files }) => void log.push(`${key} ${files[0]?.name}`),
      limits,
    );
  }

  const closeAda = open("ada");
  heard?.start();
  // This target is now on top but disabled, so the second drop belongs to nobody, while the first
  // still belongs to "ada".
  const closeArchived = open("archived", false);
  heard?.start();
  heard?.finish({ files: [file("one")], skipped: [] });
  closeAda();
  closeArchived();
  // Both targets are gone, but the listener has to stay until this last drop has arrived, or its
  // file would never be released.
  heard?.finish({ files: [file("two")], skipped: [] });
  await vi.waitUntil(() => log.length === 3);
  // Sorted, because the handler and the releases of the two drops may interleave.
  expect(log.toSorted()).toEqual(["ada one", "released one", "released two"]);
  expect(heard).toBeUndefined();
});
