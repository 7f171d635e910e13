import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { MODEL_REQUIRED_SEND_ERROR } from "#shared/runs/send-errors.ts";
import { diskFiles } from "#tests/disk-files.ts";
import { sendWaitingMessages, subscribeDelivered } from "./drain.ts";
import { createOutboxDisk, OUTBOX_MAX_BYTES } from "./outbox-disk.ts";
import {
  clearUnsentSends,
  configureUnsentSends,
  confirmEchoes,
  isLineMoving,
  listUnsentSends,
  openThreadView,
  prepareRestore,
  restoreUnsentSends,
} from "./outbox.ts";
import { createUnsentSend, discardUnsentSend, queueUnsentSend } from "./queue-send.ts";
import type { EntryRequest, UnsentSendPayload, UnsentSendScope } from "./unsent-send.ts";

const scope: UnsentSendScope = {
  apiBase: "https://example.com",
  spaceId: "space",
  userId: "ada",
  cacheSession: "a-1",
  generation: 1,
};
/**
 * Loading prefers `sends-v4.new.json` when that can be parsed, so a test that plants a list here
 * has to clear the outbox first.
 */
const listFile = "documents/outbox/sends-v4.json";

let files: ReturnType<typeof diskFiles>;
let isReachable: boolean;
let alerts: (string | undefined)[];
const request = vi.fn<EntryRequest>();
/**
 * Not reset between tests, so no two messages share a nonce, which names a message's folder and
 * identifies it in the list.
 */
let lastNonce = 0;

beforeEach(({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), "outbox-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  files = diskFiles(folder);
  isReachable = true;
  alerts = [];
  // An upload is answered with an id made from the file's name, and a message with sequence number
  // 7, the one that the echo test later confirms.
  request.mockReset().mockImplementation(async (procedure, input) => ({
    id: "name" in input ? `id of ${String(input.name)}` : undefined,
    runId: "run",
    seq: procedure === "threads/send" ? 7 : undefined,
  }));
  configureUnsentSends({
    // Drops the space id that the drain passes as a fourth argument, so that recorded calls have
    // three.
    request: (procedure, input, options) => request(procedure, input, options),
    // Read at each call, so a test can cut and restore the connection midway.
    serverReachable: () => isReachable,
    scope: () => scope,
    disk: createOutboxDisk(files),
    errorText: (failure) => (failure instanceof Error ? failure.message : "failed"),
    notDelivered: ({ error }) => alerts.push(error),
  });
  // What the previous test left waiting in memory would otherwise be delivered or counted in this
  // one.
  clearUnsentSends();
});

/**
 * The id equals the name, so that expectations about ids and about missing files can both be
 * written with the name.
 */
const file = (name: string, contentBase64 = "YQ==") => ({
  id: name,
  name,
  mimeType: "image/png",
  contentBase64,
});

/**
 * All messages go to the chat "bot" unless the payload says otherwise, so by default an earlier
 * one can hold up a later one.
 */
const write = (text: string, payload: Partial<UnsentSendPayload> = {}) =>
  createUnsentSend(
    {
      originThreadKey: "bot",
      displayText: text,
      botTarget: "bot",
      reroutedToGroup: false,
      plan: resolveComposerSendPlan({ text, mentions: [], hasAttachments: false }),
      attachments: [],
      ...payload,
    },
    () => `nonce-${(lastNonce += 1)}`,
  );

const states = () => listUnsentSends().map(({ state }) => state);
/**
 * Lists attempts, not deliveries: a message that was refused once and then accepted appears twice.
 */
const sentTexts = () =>
  request.mock.calls.flatMap(([name, input]) =>
    name === "threads/send" && "text" in input ? [input.text] : [],
  );
const refusal = (status: number, more = {}) => Object.assign(new Error("No"), { status, ...more });

// A queued message leaves by itself later and raises no alert. A failed one waits for its person,
// and a refused one can't be retried at all. The wrapping matters: 404 refuses when it is the
// failure itself, but only fails as the cause of another error. A missing model is a 400 that may
// still be retried.
test.each([
  ["queued", refusal(429)],
  ["queued", new Error("No", { cause: refusal(429) })],
  ["queued", refusal(503)],
  ["queued", new Error("Network request failed")],
  ["queued", Object.assign(new Error("Request timed out"), { name: "TimeoutError" })],
  ["failed", Object.assign(new Error(MODEL_REQUIRED_SEND_ERROR), { status: 400 })],
  ["failed", refusal(409)],
  ["failed", refusal(500)],
  ["failed", new Error("No", { cause: refusal(404) })],
  ["refused", refusal(400)],
  ["refused", refusal(404)],
])("becomes %s after %s", async (state, failure) => {
  // Rejects once, so the forced retry below meets a server that accepts.
  request.mockRejectedValueOnce(failure);
  expect(await queueUnsentSend(write("one"))).toBe(false);
  expect(states()).toEqual([state]);
  expect(alerts).toHaveLength(state === "queued" ? 0 : 1);
  expect(await queueUnsentSend(listUnsentSends()[0]!, true)).toBe(state !== "refused");
});

test("an answer that is none doesn't count as delivered", async () => {
  // The request resolves, as it may behind a hotel's login page, so the shape of the answer has to
  // be checked and not just the absence of an error.
  request.mockResolvedValueOnce("<html>Welcome to our hotel</html>");
  await queueUnsentSend(write("one"));
  expect(states()).toEqual(["failed"]);
});

test("only what is missing is uploaded again, and images may go as files", async () => {
  const entry = write("look", { attachments: ["a", "b", "c"].map((name) => file(name)) });
  // The uploads of "a" and "b" succeed, and the third request, the upload of "c", is the refused
  // one.
  request.mockResolvedValueOnce({ id: "A" }).mockResolvedValueOnce({ id: "B" });
  request.mockRejectedValueOnce(
    refusal(409, { data: { reason: "model_image_input_unsupported" } }),
  );
  await queueUnsentSend(entry);
  const [failed] = listUnsentSends();
  expect(failed).toMatchObject({ state: "failed", imageConfirmation: true });

  // Clears the recorded calls but keeps the default answers.
  request.mockClear();
  expect(await queueUnsentSend({ ...failed!, imageHandling: "file" }, true)).toBe(true);
  // Two requests are left: "c" and the message. The ids A and B outlived the failure, and
  // `hydrate` doesn't even read a file that has one.
  const [upload, message] = request.mock.calls;
  expect(upload).toMatchObject(["artifacts/create", { name: "c", contentBase64: "YQ==" }, {}]);
  expect(message?.[1]).toMatchObject({ imageHandling: "file", artifactIds: ["A", "B", "id of c"] });
  expect(files.list("documents/outbox").map(({ path }) => path)).toHaveLength(2); // the lists
});

test("a plan for routines alone sends no message; a rerouted one answers nothing", async () => {
  const routine = { kind: "routine", id: "r", name: "Backup", botId: "bot" } as const;
  const text = "@Backup";
  const plan = resolveComposerSendPlan({ text, mentions: [routine], hasAttachments: false });
  await queueUnsentSend(write(text, { plan }));
  expect(request.mock.calls.map(([name]) => name)).toEqual(["routines/testRun"]);

  const reply = { groupTarget: "group", replyTargetId: "m", replyQuote: "so" };
  // Both messages carry the same reply fields, so the rerouting alone makes the difference.
  await queueUnsentSend(write("one", { ...reply, reroutedToGroup: true }));
  await queueUnsentSend(write("two", { ...reply }));
  const [, rerouted, answer] = request.mock.calls.map(([, input]) => input);
  expect(rerouted).toMatchObject({ groupId: "group" });
  expect(rerouted).not.toHaveProperty("replyToMessageId");
  expect(answer).toMatchObject({ replyToMessageId: "m", replyQuote: "so" });
  expect(listUnsentSends()).toEqual([]);
});

test("a retry sends the oldest message although the server seems out of reach", async () => {
  isReachable = false;
  const [one, two] = [write("one"), write("two")];
  await queueUnsentSend(one);
  await queueUnsentSend(two);
  expect(request).not.toHaveBeenCalled();
  // The press is on "two", but a forced pass starts with the oldest message. It forces a single
  // attempt, and then the unreachable server ends the pass, so "two" stays.
  await queueUnsentSend(two, true);
  expect(sentTexts()).toEqual(["one"]);
  isReachable = true;
  // The second call finds a drain running and merely asks for another pass, so "two" isn't sent
  // twice.
  await Promise.all([sendWaitingMessages(), sendWaitingMessages()]);
  expect(sentTexts()).toEqual(["one", "two"]);
});

test("a message that was sent or deleted can't be queued again by a late press", async () => {
  const sent = write("one");
  await queueUnsentSend(sent);
  isReachable = false;
  const deleted = write("two");
  await queueUnsentSend(deleted);
  discardUnsentSend(deleted);
  // Forced, since an ordinary call would send nothing while the server is out of reach and so
  // prove nothing.
  expect(await queueUnsentSend(sent, true)).toBe(false);
  expect(await queueUnsentSend(deleted, true)).toBe(false);
  expect(sentTexts()).toEqual(["one"]);
});

test("an accepted message stays until the chat on screen shows it", async () => {
  // Two views of one chat: closing the first must not drop the message, because the other still
  // has to show it.
  const close = openThreadView("bot");
  const closeOther = openThreadView("bot");
  confirmEchoes("bot", new Set([1]));
  await queueUnsentSend(write("one"));
  expect(listUnsentSends()).toMatchObject([{ state: "pending", acceptedSeq: 7 }]);
  expect(files.readText(listFile)).toBe("[]"); // it must not come back at the next start
  close();
  expect(listUnsentSends()).toHaveLength(1);
  confirmEchoes("bot", new Set([1, 7]));
  expect(listUnsentSends()).toEqual([]);

  // The chat still counts 7 among the messages it shows, so this one, accepted as 7, is removed at
  // once.
  await queueUnsentSend(write("echoed before the answer"));
  expect(listUnsentSends()).toEqual([]);
  confirmEchoes("bot", new Set());
  await queueUnsentSend(write("closed"));
  // With the last view closed no echo can come, so the accepted message goes.
  closeOther();
  expect(listUnsentSends()).toEqual([]);
});

test("what another session began can't touch the new one", async () => {
  const { promise, resolve } = Promise.withResolvers<unknown>();
  request.mockReturnValueOnce(promise);
  const delivered = vi.fn<() => void>();
  const stop = subscribeDelivered(delivered);
  const sending = queueUnsentSend(write("one", { attachments: [file("a")] }));
  // The upload has to be on its way before the session ends, or there would be no late answer to
  // test.
  await vi.waitFor(() => expect(request).toHaveBeenCalled());
  clearUnsentSends();
  resolve({ id: "A" });
  expect(await sending).toBe(false);
  stop();
  // One request: after the upload's answer the message itself is stopped because its entry is out
  // of scope. For the same reason `settle` is skipped and the listener hears nothing.
  expect([listUnsentSends(), delivered.mock.calls, request.mock.calls.length]).toEqual([[], [], 1]);
  expect(files.exists("documents/outbox")).toBe(false);
});

test("a listener that fails stops neither this message nor the next", async () => {
  const stop = subscribeDelivered(() => {
    throw new Error("A bug");
  });
  // The listener runs after the message was taken off the list, so its error can't bring the
  // message back. The drain rejects but clears `running`, which lets the next message start a new
  // one.
  await expect(queueUnsentSend(write("one"))).rejects.toThrow("A bug");
  stop();
  expect(await queueUnsentSend(write("two"))).toBe(true);
  expect(sentTexts()).toEqual(["one", "two"]);
});

test("there is room for 20 messages and 50 MiB", async () => {
  isReachable = false;
  // Slightly more than half the room: 34,952,536 characters are 26,214,402 bytes, and twice that
  // is 52,428,804, four bytes over the limit. So "film" never fits, while "short" fits once.
  const half = "A".repeat(Math.ceil(OUTBOX_MAX_BYTES / 6) * 4);
  const films = [file("film", half + half), file("short", half)];
  for (const text of ["one", "two"]) await queueUnsentSend(write(text, { attachments: films }));
  // The first message loses just its film. The second finds no room for "short" beside the stored
  // one, yet it stays in the list and counts.
  expect(alerts).toEqual(["film (over 50 MiB)", "Too many unsent messages"]);
  expect(listUnsentSends()[0]?.payload.attachments).toMatchObject([{ name: "short" }]);
  // Adds 18 to the two above, which makes 20.
  for (let count = 2; count < 20; count += 1) await queueUnsentSend(write(`${count}`));
  expect(() => write("one more")).toThrow("Too many unsent messages");
});

test("a message that can't be stored leaves nothing behind", () => {
  const brokenFiles = {
    ...files,
    writeBase64: (path: Parameters<typeof files.writeBase64>[0]) => {
      // Writes something before it fails, as a disk that fills up midway would, so there is a
      // folder for `admit` to remove.
      files.writeBase64(path, "YQ==");
      throw new Error("No space left on device");
    },
  };
  const entry = write("one");
  const payload = { ...entry.payload, attachments: [file("a")] };
  const admit = () => createOutboxDisk(brokenFiles).admit({ ...entry, payload });
  expect(admit).toThrow("OUTBOX_STORAGE_UNAVAILABLE");
  expect(files.exists(`documents/outbox/${entry.clientNonce}`)).toBe(false);
});

test("what the device can't store waits as failed, and leaves once there is room", async () => {
  // `save` swallows this error and only notes that the list isn't written. It is `settle` that
  // then reports the storage as unavailable.
  const full = vi.spyOn(files, "writeText").mockImplementation(() => {
    throw new Error("No space left on device");
  });
  const sending = queueUnsentSend(write("one"));
  expect(states()).toEqual(["queued"]); // its bubble doesn't wait for the disk
  expect(await sending).toBe(false);
  const [failed] = listUnsentSends();
  // Even a forced retry sends nothing while the list can't be written, and it raises an alert of
  // its own.
  expect(await queueUnsentSend(failed!, true)).toBe(false);
  expect([states(), sentTexts()]).toEqual([["failed"], []]);
  expect(alerts).toEqual(Array(2).fill("OUTBOX_STORAGE_UNAVAILABLE"));
  full.mockRestore();
  expect(await queueUnsentSend(failed!, true)).toBe(true);
  expect(sentTexts()).toEqual(["one"]);
});

test("a message whose files don't fit keeps them, and says after a restart that they are gone", async () => {
  const full = vi.spyOn(files, "flush").mockRejectedValue(new Error("Full"));
  await queueUnsentSend(write("one", { attachments: [file("a")] }));
  full.mockRestore();
  const [failed] = listUnsentSends();
  // The content is now in memory alone, so the list describes the message as the next launch would
  // find it: failed, with the file named as missing.
  expect(JSON.parse(files.readText(listFile))).toMatchObject([
    { state: "failed", missing: ["a (no longer available)"] },
  ]);
  expect(files.exists(`documents/outbox/${failed!.clientNonce}`)).toBe(false);
  // The same run still has the content and can send the message whole.
  expect(await queueUnsentSend(failed!, true)).toBe(true);
  expect(request.mock.calls[0]?.[1]).toMatchObject({ name: "a", contentBase64: "YQ==" });
});

test("nothing leaves before the disk has it, and a slow disk keeps the order", async () => {
  const { promise, resolve } = Promise.withResolvers<void>();
  // Holds back the first flush alone; later ones reach the disk.
  vi.spyOn(files, "flush").mockReturnValueOnce(promise);
  const sending = ["one", "two"].map((text) => queueUnsentSend(write(text)));
  // `findNext` passes over a chat from its first message that is still being stored, so even a
  // forced pass can't let "two" overtake "one".
  await sendWaitingMessages(true);
  expect(sentTexts()).toEqual([]);
  resolve();
  await Promise.all(sending);
  expect(sentTexts()).toEqual(["one", "two"]);
});

/** Files of which the first is read when the returned function says so. Its name is like a failure. */
function slowFiles() {
  // The promise ends with a file when reading worked, or with a text that says why it didn't.
  const { promise, resolve } = Promise.withResolvers<ReturnType<typeof file> | string>();
  const attachments = [{ ...file("Network error.png", ""), reading: promise }, file("b")];
  return { attachments, end: resolve };
}

test("a message whose files are still read holds up its own chat alone", async () => {
  const { attachments, end } = slowFiles();
  const sending = [
    queueUnsentSend(write("one", { attachments })),
    queueUnsentSend(write("two")),
    queueUnsentSend(write("elsewhere", { originThreadKey: "another" })),
  ];
  // The call for "two" ends although the message hasn't left, because "one" still holds up their
  // chat.
  await Promise.all(sending.slice(1));
  expect(sentTexts()).toEqual(["elsewhere"]);
  // Comes with another id than the placeholder, so the expected "id of slow" shows that the file
  // read in the end is the one uploaded.
  end(file("slow"));
  await sending[0];
  expect(sentTexts()).toEqual(["elsewhere", "one", "two"]);
  expect(request.mock.calls).toContainEqual([
    "threads/send",
    expect.objectContaining({ text: "one", artifactIds: ["id of slow", "id of b"] }),
    undefined,
  ]);
});

test("a message can be taken back until its files are read, and leaves nothing behind", async () => {
  const { attachments, end } = slowFiles();
  const sending = queueUnsentSend(write("one", { attachments }));
  await queueUnsentSend(write("two"));
  discardUnsentSend(listUnsentSends()[0]!);
  // Taking back "one" frees the chat, and "two" leaves without another call.
  await vi.waitFor(() => expect(sentTexts()).toEqual(["two"]));
  // The file arrives after its message is gone and must not be stored.
  end(file("slow"));
  expect(await sending).toBe(false);
  expect(sentTexts()).toEqual(["two"]);
  expect(files.list("documents/outbox").map(({ path }) => path)).toHaveLength(2); // the lists
});

test("nothing of a file that is read after the sign-out stays", async () => {
  const { attachments, end } = slowFiles();
  const sending = queueUnsentSend(write("one", { attachments }));
  clearUnsentSends();
  // Writing this file now would create the folder again, after the sign-out has removed it.
  end(file("slow"));
  expect(await sending).toBe(false);
  expect([listUnsentSends(), files.exists("documents/outbox")]).toEqual([[], false]);
});

test.each([
  ["can't be read", ["Network error.png (empty file)"]],
  ["is lost with the app", []],
])(
  "when a file %s, its message waits and goes without it once its person says so",
  async (happens, told) => {
    const { attachments, end } = slowFiles();
    // Records every text written, since an app can end after any write and not just after the
    // last.
    const written = vi.spyOn(files, "writeText");
    const sending = queueUnsentSend(write("one", { attachments }));
    if (happens === "can't be read") {
      end("Network error.png (empty file)");
      await sending;
    } else {
      const list = files.readText(listFile);
      // Imitates a restart: clearing empties the memory and removes both lists, and then the list
      // as it stood is put back. The file never finishes reading in this case.
      clearUnsentSends();
      files.writeText(listFile, list);
    }
    await prepareRestore();
    restoreUnsentSends();
    await sendWaitingMessages(true);
    // After the restart no alert is raised, because the message was already stored as failed and
    // is simply read back so.
    expect(alerts).toEqual(told);
    expect(sentTexts()).toEqual([]);
    // An app that was ended after any of these writes would send the text alone.
    expect(String(written.mock.calls)).not.toContain('"queued"');
    const [failed] = listUnsentSends();
    expect(failed).toMatchObject({ state: "failed", error: failed?.missing?.join(", ") });
    expect(failed?.missing?.[0]).toMatch(/^Network error.png \(/);
    expect(await queueUnsentSend(failed!, true)).toBe(true);
    expect(sentTexts()).toEqual(["one"]);
  },
);

test.each(["takes", "refuses"])(
  "a message that lacks a file keeps the others when it is tried again before the disk %s them",
  async (outcome) => {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    // All flushes wait for the same promise, so the test decides when the disk answers and how.
    const flush = vi.spyOn(files, "flush").mockReturnValue(promise);
    const { attachments, end } = slowFiles();
    const sending = queueUnsentSend(write("one", { attachments }));
    end("Network error.png (empty file)");
    await vi.waitFor(() => expect(states()).toEqual(["failed"]));
    // Pressed after the message shows as failed but before the disk has answered. This retry must
    // neither send it nor raise a second alert.
    const early = queueUnsentSend(listUnsentSends()[0]!, true);
    if (outcome === "takes") resolve();
    else reject(new Error("Full"));
    await Promise.all([sending, early]);
    expect([states(), sentTexts(), alerts.length]).toEqual([["failed"], [], 1]);
    flush.mockRestore();
    expect(await queueUnsentSend(listUnsentSends()[0]!, true)).toBe(true);
    // However the disk answered, "b" is uploaded with its content.
    expect(request.mock.calls[0]?.[1]).toMatchObject({ name: "b", contentBase64: "YQ==" });
  },
);

test("a message whose stored file is gone says which, and goes with the others", async () => {
  isReachable = false;
  const names = ["a", "b", "c"];
  // Different contents, so that a mix-up of the files would show in the uploads.
  const attachments = names.map((name) => file(name, btoa(name)));
  await queueUnsentSend(write("one", { attachments }));
  const { clientNonce } = listUnsentSends()[0]!;
  // Files are stored under their place, so this is "b".
  files.remove(`documents/outbox/${clientNonce}/1`);
  await sendWaitingMessages(true);
  expect(alerts).toEqual(["b (no longer available)"]);
  const list = files.readText(listFile);
  expect(JSON.parse(list)).toMatchObject([{ state: "failed", missing: alerts }]);

  await queueUnsentSend(listUnsentSends()[0]!, true);
  const uploads = request.mock.calls.filter(([procedure]) => procedure === "artifacts/create");
  // "c" is now second among the kept files but has kept place 2. Going by its new index, it would
  // be looked for under 1, where the removed file was, and its upload would get another nonce.
  expect(uploads.map(([, input]) => input)).toMatchObject([
    { name: "a", contentBase64: btoa("a"), clientNonce: `${clientNonce}:0` },
    { name: "c", contentBase64: btoa("c"), clientNonce: `${clientNonce}:2` },
  ]);
});

test("a message whose file can't be read once stays whole, and goes when it is tried again", async () => {
  // Taken before the spy is set: calling `files.readBase64` inside the replacement would call the
  // spy again.
  const { readBase64 } = files;
  const outOfMemory = new Error("Network error.png: out of memory");
  let isReading = false;
  const read = vi.spyOn(files, "readBase64").mockImplementation(async (path) => {
    // Fails when two reads overlap, so the test also proves that `hydrate` reads one file after
    // the other.
    if (isReading) throw outOfMemory; // only one of them fits into it
    isReading = true;
    const content = await readBase64(path);
    isReading = false;
    // Fails for "b" in the first attempt alone; the retry makes calls three to five. The file
    // still exists, so the message reports it as unavailable instead of dropping it.
    if (read.mock.calls.length === 2) throw outOfMemory;
    return content;
  });
  const attachments = ["a", "b", "c"].map((name) => file(name));
  await queueUnsentSend(write("one", { attachments }));
  const [failed] = listUnsentSends();
  expect(failed).toMatchObject({ state: "failed", error: "ATTACHMENT_UNAVAILABLE" });
  expect([failed?.missing, alerts.length, sentTexts()]).toEqual([undefined, 1, []]);
  expect(await queueUnsentSend(failed!, true)).toBe(true);
  expect(request.mock.calls.at(-1)?.[1]).toMatchObject({
    artifactIds: ["id of a", "id of b", "id of c"],
  });
});

test.each([
  [refusal(429, { retryAfterMs: 30_000 }), 30_000],
  [refusal(429), 5000],
])("after %s another attempt is made in %i ms", async (failure, pause) => {
  // Replaces just the timers that the pause uses.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  request.mockRejectedValueOnce(failure);
  await queueUnsentSend(write("one"));
  await vi.advanceTimersByTimeAsync(pause - 1);
  // One millisecond early, nothing has been tried again yet.
  expect([states(), isLineMoving()]).toEqual([["queued"], false]);
  vi.advanceTimersByTime(1);
  vi.useRealTimers();
  await vi.waitFor(() => expect(listUnsentSends()).toEqual([]));
  expect(sentTexts()).toEqual(["one", "one"]);
});

test("only sound messages of the same person are read back", async () => {
  isReachable = false;
  await queueUnsentSend(write("one", { attachments: [file("a")] }));
  const [stored] = JSON.parse(files.readText(listFile));
  // Variants of a sound message, most with one flaw. "pending" is strange because storing turns it
  // into "queued", and the nonce with dots would lead out of the folder if it were used as a path.
  const variants = [
    { ...stored, clientNonce: "other-user", userId: "bob" },
    { ...stored, clientNonce: "other-session", cacheSession: "b-2" },
    { ...stored, clientNonce: "../../elsewhere" },
    { ...stored, clientNonce: "strange", state: "pending" },
    { ...stored, clientNonce: "cut-off", payload: { ...stored.payload, plan: null } },
    { ...stored, clientNonce: "no-text", payload: { ...stored.payload, replyPreview: {} } },
    { ...stored, clientNonce: "no-list", missing: "a.txt" },
    null,
    { ...stored, clientNonce: "needs-model", state: "refused", error: MODEL_REQUIRED_SEND_ERROR },
    ...Array.from({ length: 20 }, (_, index) => ({ ...stored, clientNonce: `more-${index}` })),
  ];
  const list = JSON.stringify([stored, ...variants]);
  clearUnsentSends();
  files.writeText(listFile, list);
  // Gives files to a message that is kept, one of another person and one beyond the limit of 20.
  // Clearing removed the first one's file, so it is written again.
  for (const { clientNonce } of [stored, variants[0], variants.at(-1)]) {
    files.writeBase64(`documents/outbox/${clientNonce}/0`, "YQ==");
  }
  restoreUnsentSends();
  const nonces = listUnsentSends().map(({ clientNonce }) => clientNonce);
  // The limit applies before the checks: of 30 entries the first 20 are looked at, namely the
  // stored one, nine variants and "more-0" to "more-9". Eight variants drop out, which leaves 12.
  expect(nonces).toHaveLength(12);
  expect(nonces.slice(0, 3)).toEqual([stored.clientNonce, "needs-model", "more-0"]);
  expect(listUnsentSends()[0]?.payload.attachments[0]?.previewUri).toMatch(/^file:.*\/0$/);
  // The message that was refused for want of a model comes back as failed, so it can be retried.
  expect(states().slice(0, 2)).toEqual(["queued", "failed"]);
  const kept = files.list("documents/outbox").filter(({ path }) => path.endsWith("/0"));
  // Loading sweeps away the folders of messages it didn't keep, so one file is left of the three.
  expect(kept.map(({ path }) => path)).toEqual([`documents/outbox/${stored.clientNonce}/0`]);
});
