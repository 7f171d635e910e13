/*
 * Runs the call's services against a test service and a fake device, and checks what a call gets
 * back from them: replies and farewells, sent words, speech, clips and transcripts. A fresh set of
 * services is made before each test and belongs to the space that is selected at that moment.
 * Tests of the server's side mostly set a fault first, act, and then poll a list of recorded
 * events, while tests of clips steer the fake device and often the clock. The reply finder is also
 * fed by hand, and one test runs a whole call with a scripted recognizer.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectSpace } from "#client/session/space.ts";
import { copyableMobileMessageText } from "#client/thread/message-text.ts";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { activateUiLocale } from "#i18n/t.ts";
import type { RecognitionHandlers } from "#platform/media/speech-recognition.ts";
import { AiConsentBlocked } from "#shared/account/ai-consent.ts";
import { createListeners } from "#shared/state/listeners.ts";
import type { LoadedMessage, LoadedRun } from "#shared/thread/loaded-thread.ts";
import { callClientNonce } from "#shared/voice/call-nonces.ts";
import { alerts } from "#tests/alerts.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { device } from "../device.fixture.ts";
import { saveDeviceVoiceEnabled } from "../preferences.ts";
import { defaultCallServices } from "./call-services.ts";
import { endCall, startCall } from "./call-session.ts";
import { setRunningCallId } from "./call-store.ts";
import { setSpeechRecognizer } from "./recognizer.ts";
import { createReplyFinder, type ReplyListener } from "./reply-watch.ts";

// Vitest lifts these mocks above the imports. Player, speech and microphone come from one fixture,
// so its `device` shows and steers the state of the three together.
vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/media/device-speech.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/media/microphone.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();
let services: ReturnType<typeof defaultCallServices>;
// The services take the selected space when they are made, so they have to exist before a test
// selects another one.
beforeEach(() => void (services = defaultCallServices()));
afterEach(async () => {
  // The clock comes first: with fake timers still on, a save that waits for a timer would hang
  // here.
  vi.useRealTimers();
  await saveDeviceVoiceEnabled(false);
});

/**
 * Polls every 5 ms until the value is truthy and resolves with that value, so a test can wait for
 * an entry and read it in one go.
 */
const until = <Value>(find: () => Value) => vi.waitUntil(find, { interval: 5 });
/**
 * The controller isn't kept, so nothing can abort this signal: it stands for a call that goes on.
 */
const { signal } = new AbortController();
const say = (text: string, callEnd = signal) =>
  services.send(service.botId, text, callClientNonce("call"), callEnd);

function listener() {
  // One list for the three callbacks keeps the order between them, which separate lists would
  // lose.
  const heard: string[] = [];
  const listens: Required<ReplyListener> = {
    onReply: (_id, text) => heard.push(text),
    onRunEnded: (_id, error) => heard.push(error === undefined ? "ended" : "failed"),
    onEnd: ({ farewell }) => heard.push(`farewell: ${farewell}`),
  };
  return { heard, listens };
}

function watch() {
  const { heard, listens } = listener();
  const { onReply, onEnd, onRunEnded } = listens;
  setRunningCallId("call");
  const onLost = () => heard.push("lost");
  const options = { isWaiting: () => true, onRunEnded, onLost };
  return { heard, stop: services.watch(service.botId, onReply, onEnd, options) };
}

test("the watch hands on replies, ends of runs and the farewell, after a failed start too", async () => {
  // Set before the watch starts, so that the failure meets its first load of the thread.
  await service.fault({ procedure: "threads/get", status: 503 });
  const { heard, stop } = watch();
  await say("hi");
  await until(() => heard.length > 0);
  await say("fail");
  await until(() => heard.includes("failed"));
  await say("bye");
  // Looks at the last entry and not for just any "ended", since the run of "hi" may have left one
  // already.
  await until(() => heard.at(-1) === "ended");
  stop();
  expect(heard[0]).toBe("Hi! Write **help** to see what I can do.");
  expect(heard.slice(-3)).toEqual(["failed", "farewell: Goodbye, talk soon!", "ended"]);
});

test("a reply comes soon, though the connection has died without a word", async () => {
  // The subscription is held without an answer or an error, so the reply has to be found without
  // its events.
  await service.fault({ procedure: "threads/subscribe", held: true });
  const { heard, stop } = watch();
  await say("hi");
  // Counted from the moment the send was accepted: the time for sending isn't part of the 20
  // seconds.
  const asked = Date.now();
  await until(() => heard.length > 0);
  stop();
  expect(Date.now() - asked).toBeLessThan(20_000);
});

test("the watch tells when its bot was deleted", async () => {
  const { heard } = watch();
  await rpc("bots/remove", { botId: service.botId, deleteMemories: false });
  expect(await until(() => heard[0])).toBe("lost");
});

test("a call stays in its space when the person goes to another", async () => {
  // `services` was made before this line, in the first space, where the bot lives. Watch and send
  // must both keep to that space, or "hi" would get no reply.
  await selectSpace((await rpc("spaces/create", { name: "Other" })).id);
  const { heard, stop } = watch();
  await say("hi");
  expect(await until(() => heard[0])).toMatch(/^Hi!/);
  stop();
});

test("what was said reaches the bot once, though the answer to it was lost", async () => {
  // The message arrives, but its answer doesn't. The first attempt therefore looks like an
  // unreachable server, and after a pause of 1000 ms the same turn goes out again with the same
  // nonce. The second attempt returns the run's id, and the thread still holds a single "hi".
  await service.fault({ procedure: "threads/send", lost: true });
  expect(await say("hi")).toEqual(expect.any(String));
  const { messages } = await rpc("threads/get", { botId: service.botId });
  expect(
    messages.filter(({ blocks }) => copyableMobileMessageText({ blocks }) === "hi"),
  ).toHaveLength(1);
});

test("nobody who has hung up is asked for a consent", async () => {
  await rpc("aiConsent/revoke", { key: "model:example" });
  // Holding the check keeps the send pending until the call has ended. The abort has to come
  // before the release, or the question could be shown while the call still goes on.
  await service.fault({ procedure: "aiConsent/status", held: true });
  const call = new AbortController();
  const sending = say("hi", call.signal);
  call.abort();
  await service.release();
  await expect(sending).rejects.toThrow(AiConsentBlocked);
  expect(alerts).toEqual([]);
});

const says = (id: string, text: string): LoadedMessage => ({
  id,
  role: "bot",
  runId: "own",
  blocks: [{ kind: "text", text }],
});

test("a reply waits for its own run while another is the thread's, and attachments aren't read", () => {
  const { heard, listens } = listener();
  const take = createReplyFinder("call", listens);
  const [own, task] = ["own", "task"].map((id): LoadedRun => ({ id, status: "running" }));
  const turn: LoadedMessage = { id: "1", role: "user", callId: "call", runId: "own", blocks: [] };
  // The thread's main run is the task throughout, though the reply belongs to "own". Whether "own"
  // still goes on can be read from `activeRuns` alone.
  const thread = (reply: LoadedMessage, activeRuns: LoadedRun[]) =>
    take({ threadId: "t", olderCursor: null, messages: [turn, reply], run: task!, activeRuns });
  const reply = says("2", "Here it is\n[file: a.pdf (3 bytes)]");
  // A progress message isn't a reply yet, even when its run is missing from the active ones.
  thread(says("progress:own", "Here"), [task!]);
  thread(reply, [own!, task!]);
  expect(heard).toEqual([]);
  // Now "own" is no longer active, and the reply is handed on without its file line. The next call
  // brings the same message again, which must not be heard twice.
  thread(reply, [task!]);
  thread(reply, []);
  expect(heard).toEqual(["Here it is"]);
});

const options = ["Tea", "Coffee"].map((label) => ({ id: label, letter: "", label }));

test.each<[string, MessageBlock]>([
  ["Which?", { kind: "ask", text: "Which?" }],
  ["Which?\nTea\nCoffee", { kind: "choice", question: "Which?", options }],
])("%j is asked aloud, though its run goes on only after the answer", (aloud, block) => {
  const { heard, listens } = listener();
  const turn: LoadedMessage = { id: "1", role: "user", callId: "call", runId: "own", blocks: [] };
  const question: LoadedMessage = { ...says("2", ""), blocks: [block] };
  // The run hasn't ended, but it waits for the person. If the finder held the question back until
  // the run's end, as it does with a reply, nobody would hear what to answer.
  const run: LoadedRun = { id: "own", status: "waiting_input" };
  const take = createReplyFinder("call", listens);
  take({ threadId: "t", olderCursor: null, messages: [turn, question], run });
  expect(heard).toEqual([aloud]);
});

test("a call listens in the language that the person has just chosen", async () => {
  const languages: string[] = [];
  // Each listener is handed a function and applies it to its own handlers, so `notify` can trigger
  // one chosen handler of each subscriber.
  const events = createListeners<[(handlers: Partial<RecognitionHandlers>) => void]>();
  setSpeechRecognizer({
    isAvailable: () => true,
    requestPermission: async () => true,
    start({ lang }) {
      languages.push(lang);
      events.notify((to) => to.start?.());
    },
    abort: () => events.notify((to) => to.end?.()),
    subscribe: (handlers) => events.subscribe((tell) => tell(handlers)),
  });
  startCall({ botId: service.botId, botName: "Ada" }, { cue: async () => {} });
  await until(() => languages.length > 0);
  // The change of language makes the running turn give up as idle, and the next turn starts the
  // recognizer with the new tag: first "en-US", then "de-DE".
  activateUiLocale("de");
  await until(() => languages.length > 1);
  // The call ends before the language goes back, or a third turn could add another "en-US" to the
  // list.
  endCall();
  activateUiLocale("en");
  expect(languages).toEqual(["en-US", "de-DE"]);
});

test("only a missing voice is reported as one, not speech that was stopped", async () => {
  const missing = services.speak(service.botId, "Hello");
  await expect(missing).rejects.toThrow("Add a voice provider in Voice settings.");
  await saveDeviceVoiceEnabled(true);
  const stopped = services.speak(service.botId, "Hello");
  // Stopping makes sense only once the speech has begun. Before that, the test would not show how
  // stopped speech resolves.
  await until(() => device.isSpeaking);
  services.stopSpeaking();
  await expect(stopped).resolves.toBeUndefined();
});

// The two quiet readings between the -20s don't end the first clip: a new word starts the count
// again, and only the six after the last one finish it. Without any word, the result is null.
test.each([
  ["speech ends after six quiet readings", [-120, -20, -120, -120, -20], 2200, true],
  ["silence is thrown away after 30 seconds", [], 30_000, false],
])("a clip of %s", async (_, levels, duration, isKept) => {
  vi.useFakeTimers();
  device.levels = levels;
  const clip = services.record(signal);
  // One millisecond before the limit the microphone is still open, and the next one closes it, so
  // the test pins the exact moment.
  await vi.advanceTimersByTimeAsync(duration - 1);
  expect(device.isMicrophoneOpen).toBe(true);
  await vi.advanceTimersByTimeAsync(1);
  expect([(await clip) !== null, device.isMicrophoneOpen, device.recordingFiles]).toEqual([
    isKept,
    false,
    0,
  ]);
});

test.each<[string, (hangUp: AbortController) => void]>([
  ["hanging up", (hangUp) => hangUp.abort()],
  ["the loss of the microphone", () => device.unplugMicrophone()],
])("%s ends a clip early, and keeps what was said", async (_, end) => {
  vi.useFakeTimers();
  device.levels = [-20];
  const hangUp = new AbortController();
  // Hanging up is the second signal. Aborting the first one would drop the clip instead of keeping
  // what was said.
  const clip = services.record(signal, hangUp.signal);
  await vi.advanceTimersByTimeAsync(300);
  end(hangUp);
  await vi.advanceTimersByTimeAsync(0);
  expect([device.isMicrophoneOpen, (await clip) !== null]).toEqual([false, true]);
});

test("a microphone that goes away before a word fails the recording", async () => {
  const clip = services.record(signal);
  await until(() => device.isMicrophoneOpen);
  // No level was set, so no word has been heard. The same loss after a word would end the clip and
  // keep it, as the test above shows.
  device.unplugMicrophone();
  await expect(clip).rejects.toThrow("Could not record. Check your microphone.");
  expect(device.isMicrophoneOpen).toBe(false);
});

test("a refused microphone fails the recording", async () => {
  device.allowsMicrophone = false;
  await expect(services.record(signal)).rejects.toThrow("Allow microphone access to call a bot.");
});

const transcribe = (button: number) => {
  // This starts first and waits in the background, because the transcription stays pending until
  // somebody answers its question. Taking the alert off the list lets the next call find its own.
  // Button 0 refuses, and -1, the last one, allows.
  void until(() => alerts.shift()).then(({ buttons }) => buttons.at(button)?.onPress?.());
  return services.transcribe({ base64: "AAAA", mimeType: "audio/m4a" }, signal, service.botId);
};

test("a clip stays on the device until the person has allowed it to leave", async () => {
  await rpc("aiConsent/revoke", { key: "voice:example" });
  await rpc("voice/connect", { provider: "example-voice", apiKey: "a good key" });
  // A refusal holds for this clip alone: the next one asks again.
  await expect(transcribe(0)).rejects.toThrow(AiConsentBlocked);
  // The service's first sentence: it has had no clip before.
  expect(await transcribe(-1)).toBe("Hello there.");
});

test("nobody who has hung up hears of noise that can't be transcribed", async () => {
  await rpc("voice/connect", { provider: "example-voice", apiKey: "a good key" });
  const noise = { base64: "", mimeType: "audio/m4a" };
  const hear = (hangUp?: AbortSignal) => services.transcribe(noise, signal, service.botId, hangUp);
  await expect(hear()).rejects.toThrow("Could not transcribe that.");
  // An empty transcript instead of an error leaves the caller with nothing to send and nothing to
  // report.
  expect(await hear(AbortSignal.abort())).toBe("");
});

test("a transcription that never answers is given up", async () => {
  await rpc("voice/connect", { provider: "example-voice", apiKey: "a good key" });
  await service.fault({ procedure: "voice/transcribe", held: true });
  // Kept from before the spy: calling `setTimeout` inside the mock would call the mock itself
  // without end.
  const later = setTimeout;
  const timers = vi.spyOn(globalThis, "setTimeout");
  // Only the timer of 70,000 ms is cut, to 300 ms, so that the test needn't wait for more than a
  // minute. The others, such as the polling for the alert, keep their time.
  timers.mockImplementation((run, ms) => later(run, ms === 70_000 ? 300 : ms));
  await expect(transcribe(-1)).rejects.toThrow("Request timed out");
  timers.mockRestore();
  await service.release();
});
