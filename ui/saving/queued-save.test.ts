/*
 * Drives the queue with saves that end only when a test calls `answer`, and compares the order of
 * what was sent, shown and refused. The last two tests build a queue of their own, to watch
 * `onSavingChange`.
 */
import { beforeEach, expect, test } from "vitest";
import { createQueuedSave, type QueuedSave } from "./queued-save.ts";

/** What happened, in order: values sent, shown and refused. */
let log: string[];
/**
 * Ends the save that began last: each call of `save` replaces it, so it has to be called before
 * the next one starts.
 */
let answer: (error?: Error) => void;
let switched: QueuedSave<string>;
/**
 * A definite no from the server, whereas `lostReply` leaves open whether the value was stored.
 */
const refusal = new Error("Not allowed");
const lostReply = new TypeError("Failed to fetch");

beforeEach(() => {
  log = [];
  switched = createQueuedSave("off", {
    save(value) {
      log.push(`save ${value}`);
      return new Promise<void>((resolve, reject) => {
        answer = (error) => (error ? reject(error) : resolve());
      });
    },
    onChange: (value) => void log.push(`show ${value}`),
    onError: () => void log.push("error"),
  });
});

/**
 * A timer fires after the promise callbacks that are already due, so the queue has taken its next
 * step by then.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve));

test("one save at a time, of the latest value", async () => {
  switched.update("a");
  switched.update("b");
  switched.update("c");
  switched.reset("x"); // in vain during a save
  // The first save starts within `update`, hence "save a" comes before "show b".
  expect(log).toEqual(["show a", "save a", "show b", "show c"]);
  answer();
  await pause();
  answer();
  await switched.flush();
  // Skips the four entries checked above. "b" was overtaken and is never sent; had the reset
  // counted, "save x" would stand here.
  expect(log.slice(4)).toEqual(["save c"]);
});

test("a refused value gives way to the stored one, and waiting for it fails", async () => {
  switched.update("on");
  answer(refusal);
  await expect(switched.flush()).rejects.toBe(refusal);
  // The failure outlives the first wait, until the next update or reset clears it.
  await expect(switched.flush()).rejects.toBe(refusal);
  expect(log).toEqual(["show on", "save on", "show off", "error"]);
  switched.reset("off");
  await switched.flush();
});

test.each([
  ["was refused, nothing more is sent", refusal, []],
  ["had no reply, it may have been stored: the old value is sent", lostReply, ["save off"]],
])("turned back while the first save runs: when that %s", async (_case, error, sent) => {
  switched.update("on");
  switched.update("off");
  // The value has changed since this save began, so neither error is told. After the refusal "off"
  // is known to be stored and the loop ends; after the lost reply it isn't certain, so "off" is
  // sent although it equals the old value.
  answer(error);
  await pause();
  expect(log).toEqual(["show on", "save on", "show off", ...sent]);
});

test("after a lost reply the old value is sent even when it is asked for much later", async () => {
  switched.update("on");
  answer(lostReply);
  await pause();
  switched.update("off");
  expect(log.at(-1)).toBe("save off");
});

test("a callback that throws doesn't leave the control dead", async () => {
  const saved: string[] = [];
  let isBroken = true;
  const field = createQueuedSave("", {
    save: async (value) => void saved.push(value),
    onChange: () => {},
    onError: () => {},
    onSavingChange: () => {
      if (isBroken) throw refusal;
    },
  });
  field.update("a");
  // The callback threw before "a" reached `save`. The busy mark is cleared all the same, so the
  // next update can start.
  await expect(field.flush()).rejects.toBe(refusal);
  isBroken = false;
  field.update("b");
  await field.flush();
  expect(saved).toEqual(["b"]);
});

test("an update to the stored value only says that it saves", async () => {
  const states: boolean[] = [];
  const field = createQueuedSave(NaN, {
    save: () => Promise.reject(refusal),
    onChange: () => {},
    onError: () => {},
    onSavingChange: (isSaving) => void states.push(isSaving),
  });
  // `Object.is` holds NaN equal to itself. With `===` the value would be sent, and the refusal
  // would make `flush` fail.
  field.update(NaN);
  await field.flush();
  expect(states).toEqual([true, false]);
});
