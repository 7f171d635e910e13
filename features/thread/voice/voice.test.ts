/*
 * Checks the two decisions that voice makes before any sound: what to do with a bot's reply, and
 * how a call would speak and hear. Both are tested as tables of facts and outcomes, with loaders
 * that stand in for the device and the server. A last test covers the caller's name.
 */
import { expect, test } from "vitest";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { type AutoSpeakFacts, nextAutoSpeakAction } from "./auto-speak.ts";
import { loadCallCallerName, resolveVoiceCallPlan } from "./call-plan.ts";

const reply: LoadedMessage = { id: "new", role: "bot", blocks: [{ kind: "text", text: "Hi" }] };
const finished: AutoSpeakFacts = {
  botId: "ada",
  autoSpeak: true,
  focused: true,
  snapshotReady: true,
  lastSpokenBotId: "ada",
  lastSpokenMessageId: "old",
  runStatus: undefined,
  messages: [reply],
};

// Each row changes the finished case above. A run waiting for input no longer counts as working,
// so its reply is spoken. With snapshotReady false, an unknown bot gives wait and not seed,
// because readiness is checked first.
test.each<[Partial<AutoSpeakFacts>, string]>([
  [{}, "speak"],
  [{ runStatus: "waiting_input" }, "speak"],
  [{ runStatus: "running" }, "wait"],
  [{ focused: false }, "wait"],
  [{ lastSpokenMessageId: "new" }, "wait"],
  [{ snapshotReady: false, lastSpokenBotId: null }, "wait"],
  [{ lastSpokenBotId: null }, "seed"],
  [{ autoSpeak: false }, "seed"],
  [{ messages: [{ ...reply, blocks: [] }] }, "seed"],
])("a finished reply with %j: %s", (facts, action) => {
  expect(nextAutoSpeakAction({ ...finished, ...facts }).action).toBe(action);
});

// The first column lists what is there, and whatever it leaves out is false. In "device ready
// transcribe" the device can't recognize speech, so the plan falls through to the provider.
test.each([
  ["device recognition", { kind: "device", transcribe: false }],
  ["device", { kind: "dictation" }],
  ["recognition", { kind: "settings" }],
  ["ready", { kind: "dictation" }],
  ["ready recognition", { kind: "provider", transcribe: false }],
  ["device ready transcribe", { kind: "provider", transcribe: true }],
  ["ready managed", { kind: "unavailable" }],
])("a call with %j is planned as %j", async (there, plan) => {
  const has = (what: string) => there.includes(what);
  const status = { managed: has("managed"), ready: has("ready"), transcribe: has("transcribe") };
  const sources = {
    managed: false,
    loadDeviceVoiceEnabled: async () => has("device"),
    dictationAvailable: async () => has("recognition"),
    loadVoiceStatus: async () => status,
  };
  expect(await resolveVoiceCallPlan(sources)).toEqual(plan);
});

test("a call greets by first name, and doesn't wait long for it", async () => {
  const loaders = [
    async () => ({ name: "Ada Lovelace" }),
    () => Promise.reject(new Error("Offline")),
    () => new Promise<never>(() => {}),
  ];
  // The loader that never settles loses to the 500 ms limit, on real timers.
  const names = await Promise.all(loaders.map(loadCallCallerName));
  expect(names).toEqual(["Ada", undefined, undefined]);
});
