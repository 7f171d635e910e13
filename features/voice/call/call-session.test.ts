/*
 * Drives whole calls through scripted services and a fake clock, and checks what the person sees,
 * what is sent and what is left running. The script keeps the callbacks that the call hands over,
 * so a test can speak as the person, the bot or the server, and it leaves sends and speeches
 * pending until the test settles them. After each such step the waiting promises run, so the next
 * line sees the call's reaction. The tests go from plain turns through interruptions and failures
 * to the ways a call can end. The call lives in module state, so each test has to end its own.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { claimPlatformAudio } from "#client/audio/audio-owner.ts";
import { setCachedApiBase } from "#client/session/server.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { AI_CONSENT_REQUIRED } from "#contract/account/ai-disclosures.ts";
import { deviceSpeech } from "#platform/media/device-speech.ts";
import { AiConsentBlocked } from "#shared/account/ai-consent.ts";
import { alerts } from "#tests/alerts.ts";
import { saveDeviceVoiceEnabled } from "../preferences.ts";
import { type CallServices, defaultCallServices } from "./call-services.ts";
import {
  endCall,
  hangUp,
  setCallProviderTranscribe,
  startCall,
  toggleMute,
} from "./call-session.ts";
import { getSnapshot } from "./call-store.ts";
import type { CallStartOptions } from "./call.ts";
import type { Clip } from "./clips.ts";
import type { HearingCallbacks } from "./recognizer.ts";
import type { ReplyListener, WatchOptions } from "./reply-watch.ts";

vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs the returned function after the test. The call ends while the clock is still fake,
  // so that its timers are cleared on the same clock that made them.
  return () => {
    endCall();
    vi.useRealTimers();
  };
});

/**
 * Without an argument no time passes, but due timers and waiting promises still run.
 */
const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);
/**
 * "ended" is no phase of the store: it is the word of these tests for a store that holds no call.
 */
const phase = () => getSnapshot()?.phase ?? "ended";
const caption = () => getSnapshot()?.caption;

/** A call whose engines and server do nothing until the test says so. */
async function scriptedCall(
  options: Partial<CallStartOptions> = {},
  overrides: Partial<CallServices> = {},
) {
  // Each send keeps its own resolvers, so a test can answer an older one after a newer one, or
  // leave it open.
  const sends: (PromiseWithResolvers<string> & { text: string })[] = [];
  const speeches: (PromiseWithResolvers<void> & { text: string })[] = [];
  // Whatever the call has started and not stopped yet. A turn of hearing is held as its abort
  // signal, so two turns can't be mistaken for one. After the end of a call the set has to be
  // empty.
  const running = new Set<"watch" | "speech" | "waiting sound" | AbortSignal>();
  const told: string[] = [];
  // Holds the callbacks of the latest turn only. Steps such as `say` need a turn that has begun,
  // and after a new turn they speak to that one.
  let ear: Required<HearingCallbacks>;
  let server: Required<ReplyListener> & Pick<WatchOptions, "onLost">;

  // Serves both the call, which silences the bot, and the test, which lets a speech run to its
  // end. The service resolves in both cases alike, so the call can't tell them apart by the
  // promise.
  function stopSpeaking() {
    running.delete("speech");
    speeches.at(-1)?.resolve();
  }

  const id = startCall(
    { botId: "ada", botName: "Ada", ...options },
    {
      async dictate(callbacks, signal) {
        ear = callbacks;
        running.add(signal);
        signal.addEventListener("abort", () => running.delete(signal));
        return true;
      },
      send(_botId, text) {
        sends.push({ ...Promise.withResolvers(), text });
        return sends.at(-1)!.promise;
      },
      speak(_botId, text) {
        // One voice at a time: a new speech settles the one before it. The call therefore sees its
        // older speech end while the newer one is running.
        stopSpeaking();
        running.add("speech");
        speeches.push({ ...Promise.withResolvers(), text });
        return speeches.at(-1)!.promise;
      },
      stopSpeaking,
      endCall: async (_botId, callId) => told.push(callId),
      cue: async () => {},
      // Preloading counts as silence too: every action but "start" takes the sound out of the set.
      waitSound: (action) =>
        action === "start" ? running.add("waiting sound") : running.delete("waiting sound"),
      watch(_botId, onReply, onEnd, { onRunEnded = () => {}, onLost } = {}) {
        server = { onReply, onEnd, onRunEnded, onLost };
        running.add("watch");
        return () => running.delete("watch");
      },
      ...overrides,
    },
  );
  // Lets the opening cue end, so that a call without a greeting is listening when the test gets
  // it.
  await pass();

  const step =
    <Given extends unknown[]>(act: (...given: Given) => unknown) =>
    async (...given: Given) => {
      // What the act returns is dropped. The pass after it is what lets the call react before the
      // test looks.
      act(...given);
      await pass();
    };
  // By default `accept` answers the newest send. `reply` uses its text as the message's id as
  // well, so replies in one call should differ in their text.
  return {
    id,
    running,
    told,
    sent: () => sends.map(({ text }) => text),
    spoken: () => speeches.map(({ text }) => text),
    isHearing: () => [...running].some((each) => each instanceof AbortSignal),
    beginToSay: step((text: string) => ear.onInterim(text)),
    say: step((text: string) => ear.onFinal(text)),
    giveUp: step(() => ear.onGiveUp("failed")),
    accept: step((runId: string, index: number = -1) => sends.at(index)?.resolve(runId)),
    refuse: step((failure: Error) => sends.at(-1)?.reject(failure)),
    reply: step((text: string, runId: string) => server.onReply(text, text, runId)),
    endRun: step((runId: string, error?: string) => server.onRunEnded(runId, error)),
    lose: step(() => server.onLost?.()),
    serverEnds: step((farewell: string, callId: string = id) => server.onEnd({ callId, farewell })),
    finishSpeech: step(stopSpeaking),
    failSpeech: step((failure: Error) => speeches.at(-1)?.reject(failure)),
  };
}

/**
 * Leaves the call in the middle of a reply with one message sent, "Weather?". Counts of sent
 * messages in the tests below include it.
 */
async function speakingCall(reply = "It will rain in the north") {
  const call = await scriptedCall();
  await call.say("Weather?");
  await call.accept("run 1");
  await call.reply(reply, "run 1");
  return call;
}

describe("turns", () => {
  test("a call greets, listens, thinks with a sound, and speaks", async () => {
    const call = await scriptedCall({ greeting: "Hello" });
    expect([phase(), call.isHearing()]).toEqual(["speaking", false]);
    await call.finishSpeech();
    // Blank words are no turn: nothing is sent, and the call listens on. The next words lose their
    // outer spaces.
    await call.say("  ");
    await call.say(" Weather? ");
    expect([phase(), ...call.running]).toEqual(["thinking", "watch", "waiting sound"]);
    await call.accept("run 1");
    // The send was answered with "run 1", so a reply of "run 0" is neither spoken nor written into
    // the exchanges.
    await call.reply("Of another run", "run 0");
    await call.reply("Rain", "run 1");
    expect([phase(), call.running.has("waiting sound")]).toEqual(["speaking", false]);
    await call.finishSpeech();
    expect(getSnapshot()?.exchanges.map(({ text }) => text)).toEqual(["Hello", "Weather?", "Rain"]);
    expect([phase(), call.isHearing()]).toEqual(["listening", true]);
  });

  test("a reply that overtakes the answer to its send is spoken", async () => {
    const call = await speakingCall();
    await call.finishSpeech();
    await call.say("And tomorrow?");
    // The send has no answer yet, so the call can't know its run, and still takes the reply as its
    // own. The timeout that follows must not turn an answered turn into a failed one.
    await call.reply("Sun", "run 2");
    await call.refuse(new Error("Request timed out"));
    expect([phase(), call.spoken().at(-1)]).toEqual(["speaking", "Sun"]);
  });

  test("the late answer to an older send doesn't take the place of the newer one", async () => {
    const call = await scriptedCall();
    await call.say("One");
    await call.reply("First", "run 1");
    await call.say("wait");
    // Answers the first send, while the second is still open. If "run 1" became the awaited run
    // now, the reply of "run 2" would be dropped as another run's.
    await call.accept("run 1", 0);
    await call.reply("Second", "run 2");
    expect(call.spoken()).toEqual(["First", "Second"]);
  });

  test("of two replies, only the end of the second makes the call listen", async () => {
    const call = await speakingCall();
    // The second speech settles the first one. If that end counted, the call would open the
    // microphone while the bot is still talking.
    await call.reply("And more", "run 1");
    expect(phase()).toBe("speaking");
    await call.finishSpeech();
    expect(phase()).toBe("listening");
  });

  test.each([
    ["without a reply", undefined, ""],
    [
      "with a failure",
      '429: {"error":{"message":"Daily limit"}}',
      "Your model provider is rate limiting requests. Try again shortly.",
    ],
  ])(
    "a run that ends %s leaves thinking, also before the send's answer",
    async (_, error, text) => {
      const call = await scriptedCall();
      await call.say("One");
      await call.endRun("other run");
      // Until the send is answered, the call can't tell whether this run is its own, so it goes on
      // thinking. It has to remember the end, because "run 1" won't end a second time after
      // `accept`.
      await call.endRun("run 1", error);
      expect(phase()).toBe("thinking");
      await call.accept("run 1");
      expect([phase(), caption(), call.isHearing()]).toEqual(["listening", text, true]);
    },
  );

  test("asking for another bot ends the call after a notice, and rings there", async () => {
    const rings: string[] = [];
    const call = await scriptedCall({
      // Ringing records the phase of the moment, so "ended" proves that the other bot is called
      // after this call is over.
      switchBot: () => ({ name: "Max", ring: () => rings.push(phase()) }),
    });
    await call.say("switch to Max");
    await call.finishSpeech();
    expect([call.spoken(), call.sent(), rings]).toEqual([["OK, switching to Max."], [], ["ended"]]);
  });
});

describe("interruptions", () => {
  // One unknown word isn't enough to interrupt, and words of the reply are taken for the bot's own
  // voice. "stop" does interrupt, and becomes the next turn.
  test.each([
    ["Peter", "speaking"],
    ["rain in the north", "speaking"],
    ["stop", "thinking"],
  ])("%j during a reply leaves the call %s", async (text, after) => {
    const call = await speakingCall();
    await call.say(text);
    expect([phase(), call.running.has("speech")]).toEqual([after, after === "speaking"]);
  });

  test("interim words silence the bot, and the whole sentence is the next turn", async () => {
    const call = await speakingCall();
    await call.beginToSay("what about");
    // After 300 ms the interim words have silenced the bot, but nothing is sent before the
    // sentence is final. Otherwise "what about" would go out without "Rome".
    await pass(300);
    expect([phase(), call.running.has("speech"), caption()]).toEqual(["listening", false, ""]);
    await call.say("what about Rome");
    expect(call.sent().at(-1)).toBe("what about Rome");
  });

  // Some of the bot's words are misheard, and every other part is the person's.
  test.each([
    [
      "The museum of the city opens every morning at nine, and on Thursdays it stays open until eight.",
      [
        "museum of the pretty opens every morning",
        "hold on",
        "at nine",
        "do my children need a ticket",
      ],
    ],
    [
      "Der Tisch am Fenster ist für vier Personen, und die Küche schließt um zehn.",
      ["der Fisch am Fenster ist für", "Moment mal", "vier Personen", "wir sind aber fünf"],
    ],
    [
      "明日の東京は曇りのち雨で、傘を持って行くことをおすすめします。",
      ["明日の東京は曇り後雨で傘を", "ちょっと待って", "持って行く", "大阪はどうですか"],
    ],
    [
      "您的包裹今天早上到了邮局,取包裹需要带身份证,他们今天六点关门。",
      ["您的包裹今天找上到了邮局取", "等一下", "包裹需要", "邻居可以帮我拿吗"],
    ],
  ])("of what is heard over %j, only the person's words are sent", async (reply, parts) => {
    // Japanese and Chinese are written without spaces, so their parts are joined directly.
    const blank = reply.includes(" ") ? " " : "";
    const call = await speakingCall(reply);
    // Only the bot's misheard words so far: it must go on speaking.
    await call.beginToSay(parts[0]!);
    await pass(300);
    expect(phase()).toBe("speaking");
    // The second part is the person's, and that is enough to silence the bot, though its own words
    // stand on both sides.
    await call.beginToSay(parts.slice(0, 3).join(blank));
    await pass(300);
    expect(phase()).toBe("listening");
    await call.say(parts.join(blank));
    // The first and third parts are cut out. Of the English sentence "hold on do my children need
    // a ticket" remains.
    expect(call.sent().at(-1)).toBe([parts[1], parts[3]].join(blank));
  });

  // Many of these characters are in the reply too, in the same order.
  test.each([
    [
      "お母さんにメッセージを送りました。土曜日の朝に着くので、駅まで迎えに来てほしいと書きました。",
      "違います、お父さんに送りたかったんです",
    ],
    [
      "ローマ行きの飛行機は七時十分に十二番ゲートから出ます。二時間前に空港に着いてください。",
      "飛行機は何時に出発しますか",
    ],
    [
      "我已经给您妈妈发了消息,说您星期五晚上到,想住到星期天。您是不是还想给爸爸发一条?",
      "不是,我是想发给我爸爸的",
    ],
  ])("over %j %j is sent whole", async (reply, sentence) => {
    // Shared characters alone don't make a sentence the bot's. If they were cut out, the person's
    // words would arrive with holes in them.
    const call = await speakingCall(reply);
    await call.beginToSay(sentence);
    await pass(300);
    await call.say(sentence);
    expect(call.sent().at(-1)).toBe(sentence);
  });

  type SpeakingCall = Awaited<ReturnType<typeof speakingCall>>;
  const weather = "明日の東京は曇りのち雨で、最高気温は20度の予想です。";
  const parcel = "お荷物は今朝郵便局に届きました。身分証を持って受け取りに行ってください。";

  /** The second reply of a call, whose first one has gone like this. */
  async function secondReply(
    first = weather,
    goOn: (call: SpeakingCall) => unknown = () => {},
    second = parcel,
  ) {
    const call = await speakingCall(first);
    await goOn(call);
    await call.finishSpeech();
    // One millisecond longer than the 800 in which the last words of a reply still count as the
    // bot's, so that the next words are surely the person's.
    await pass(801);
    // A case may have muted the call during the first reply. The turn that follows needs an open
    // microphone.
    if (getSnapshot()?.muted) toggleMute();
    await call.say("ほかには");
    await call.accept("run 2");
    await call.reply(second, "run 2");
    return call;
  }

  // Most of the sentence's characters are in the second reply too.
  test.each<[boolean, string, string?, ((call: SpeakingCall) => unknown)?]>([
    [true, "of which nothing was heard"],
    [false, "that was heard", weather, (call) => call.beginToSay("明日の東京は")],
    [false, "that failed", weather, (call) => call.failSpeech(new Error("No voice"))],
    [false, "without a microphone", weather, toggleMute],
    [false, "too short to be heard", "はい。"],
  ])(
    "a sentence in the bot's words is sent: %s, after a reply %s",
    async (isSent, _what, ...first) => {
      // A whole reply of which the microphone heard nothing suggests a headset, and then the bot's
      // words can only come from the person. A reply that was partly heard, failed, ran while
      // muted or was too short proves nothing, so the sentence is still taken for an echo.
      const call = await secondReply(...first);
      expect(phase()).toBe("speaking");
      await call.say("身分証を持っていません");
      // Skips "Weather?" and the question that led to the second reply.
      expect(call.sent().slice(2)).toEqual(isSent ? ["身分証を持っていません"] : []);
    },
  );

  test("with a headset, the reply after an interruption can be interrupted as well", async () => {
    const call = await secondReply();
    await call.beginToSay("身分証を持っていません");
    await call.say("身分証を持っていません");
    await call.accept("run 3");
    // The same sentence stands in this reply too. The interruption before it was the person's
    // voice and no echo, so it must not undo what the call has learned about the headset: the
    // fourth message is this sentence again.
    await call.reply(`はい。${parcel}`, "run 3");
    await call.say("身分証を持っていません");
    expect(call.sent()).toHaveLength(4);
  });

  test.each([
    [201, "", "", true],
    [200, "", "", false],
    [201, "明日の東京は", "", false],
    [201, "", "would you like", false],
  ])(
    "%i ms after a question, where the microphone heard %j and %j of the bot, its last words are an answer: %s",
    async (pause, ofFirst, ofQuestion, isAnswer) => {
      // The answer repeats the question's last two words. With nothing heard of either reply, 201
      // ms after the question are enough and 200 are not. Once the microphone has heard the bot in
      // one of them, the short wait no longer holds.
      const question = "Would you like to stay two nights or three nights?";
      const call = await secondReply(weather, (first) => first.beginToSay(ofFirst), question);
      await call.beginToSay(ofQuestion);
      await call.finishSpeech();
      await pass(pause);
      await call.beginToSay("three nights");
      await call.say("three nights");
      expect(call.sent().includes("three nights")).toBe(isAnswer);
    },
  );

  test("once a headset is taken off, the bot's own words are not sent", async () => {
    const call = await secondReply();
    // A pause between two sentences ends the turn.
    await call.say("お荷物は今朝有便曲に届き増した");
    await call.beginToSay("身分正を待って受け取りに言って");
    await call.finishSpeech();
    // Hanging up sends a sentence that has begun. The echo that is still open must not go out this
    // way, so the count stays at the two messages from before.
    hangUp();
    await pass();
    expect(call.sent()).toHaveLength(2);
  });

  test("a short word silences a bot whose voice the microphone hears on", async () => {
    const call = await speakingCall();
    // "stop" stands between words of the reply and is no part of it, so it counts even in the
    // middle of an echo.
    await call.beginToSay("it will stop rain");
    await pass(300);
    expect([phase(), call.running.has("speech")]).toEqual(["listening", false]);
  });

  test.each([
    [300, "Shall I show you the red one or the blue one first?", "show me the blue one"],
    [
      300,
      "Soll ich den ersten Termin auf Freitag verschieben?",
      "verschieb den ersten Termin auf Freitag",
    ],
    [300, "古いバックアップは残しますか、削除しますか?", "古いバックアップは削除します"],
    [300, "您想去最便宜的那家还是评价最好的那家?", "我想去评价最好的那家"],
    [801, "Coffee or tea?", "tea"],
    [801, "喝咖啡还是喝茶?", "喝茶"],
  ])("%i ms after %j, %j is an answer", async (pause, question, answer) => {
    const call = await speakingCall(question);
    await call.finishSpeech();
    // A sentence that puts the question's words into a new order is an answer after 300 ms
    // already. An answer that just repeats its end, such as "tea", counts only after more than
    // 800.
    await pass(pause);
    await call.beginToSay(answer);
    await call.say(answer);
    expect(call.sent().at(-1)).toBe(answer);
  });

  test.each([
    [300, "Done.", "done"],
    [300, "はい。", "はい"],
    [300, "I have sent it.", "I have sent it"],
    [300, "好的,已经发送了。", "好的已经发送了"],
    [300, "It is on [the list](https://example.com/list).", "the list"],
    [800, "Auf welchen Namen soll ich reservieren?", "reservieren"],
  ])("%i ms after %j, %j is still the bot's", async (pause, reply, heard) => {
    const call = await speakingCall(reply);
    await call.finishSpeech();
    await pass(pause);
    await call.beginToSay(heard);
    await call.say(heard);
    // The one message is "Weather?". The link's case shows that a reply is compared by its visible
    // words. "reservieren" comes at exactly 800 ms, which is still within the bot's time.
    expect([phase(), call.sent().length]).toEqual(["listening", 1]);
  });

  test("a long sentence over a reply is sent, though it ends in words of the reply", async () => {
    const call = await speakingCall("There is a bus at ten, but no bike may go on the train.");
    // "on the train" is also the reply's end. Cutting it off as an echo would leave the question
    // without its last words.
    const sentence = "before you go on I would like to know what I pay for a bike on the train";
    await call.beginToSay(sentence);
    await pass(300);
    await call.say(sentence);
    expect(call.sent().at(-1)).toBe(sentence);
  });

  test("what was heard of a reply isn't joined to the next one", async () => {
    const call = await speakingCall();
    await call.beginToSay("it will rain");
    // Taken before the next reply, to show that the old turn is aborted and another one hears on.
    // With one turn for both replies, "it will rain" would stand before whatever is heard next.
    const turn = [...call.running].find((each) => each instanceof AbortSignal);
    await call.reply("And the wind will be strong", "run 1");
    expect([turn?.aborted, call.isHearing()]).toEqual([true, true]);
  });

  test("the bot doesn't take its own long reply for the person's words", async () => {
    const call = await scriptedCall();
    const reply = Array.from({ length: 40 }, (_, index) => `word${index}`).join(" ");
    await call.say("Weather?");
    await call.accept("run 1");
    await call.reply(reply, "run 1");
    // The heard text grows like real interim results, often ending in the middle of a word. The
    // reply has 269 characters, so this makes 23 steps of a second each, from 40 characters to
    // 260.
    for (let end = 40; end < reply.length; end += 10) {
      await call.beginToSay(reply.slice(0, end));
      await pass(1000);
    }
    expect(phase()).toBe("speaking");
    await call.finishSpeech();
    await call.beginToSay("and tomorrow");
    await call.say("and tomorrow");
    // The long echo is gone from the next sentence, which is sent alone, right after the end of
    // the speech.
    expect(call.sent()).toEqual(["Weather?", "and tomorrow"]);
  });

  test("muting ends the sentence, which is still sent", async () => {
    const call = await scriptedCall();
    await call.beginToSay("remember the milk");
    // No final result comes after the microphone has closed, so the interim words are taken as the
    // whole sentence.
    toggleMute();
    await pass();
    expect([call.sent(), phase(), call.isHearing()]).toEqual([
      ["remember the milk"],
      "thinking",
      false,
    ]);
  });

  test("muting closes the microphone until the person unmutes", async () => {
    const call = await speakingCall();
    toggleMute();
    await call.finishSpeech();
    // The phase is "listening" though nothing is heard: being muted doesn't change the phase, only
    // the microphone.
    expect([phase(), call.isHearing()]).toEqual(["listening", false]);
    toggleMute();
    // There is no pass in between: unmuting opens the microphone at once.
    expect(call.isHearing()).toBe(true);
  });
});

const recordClip = async (): Promise<Clip> => ({ base64: "", mimeType: "" });
/**
 * Ends by the second signal alone, so a clip that comes back shows that the call has asked for an
 * early end and hasn't dropped it.
 */
const recordUntilHangUp = (_signal: AbortSignal, ending?: AbortSignal) =>
  new Promise<Clip>((resolve) => ending?.addEventListener("abort", () => resolve(recordClip())));
/** Who has hung up is asked for no consent any more, so that their words may be lost. */
const transcribeUntilHangUp: CallServices["transcribe"] = async (_clip, _signal, _botId, end) =>
  end?.aborted ? "" : "remember the milk";

async function failConsent(what: string, failure: AiConsentBlocked, said = "Weather?") {
  let transcriptions = 0;
  // The first transcription fails and the later ones stay open. So a call that records again stops
  // at a count of two, instead of going round without end.
  const transcribe = () =>
    (transcriptions += 1) === 1 ? Promise.reject(failure) : new Promise<string>(() => {});
  const call = await scriptedCall({}, { record: recordClip, transcribe });
  if (what === "send") await call.say(said).then(() => call.refuse(failure));
  if (what === "speech") await call.reply("Hi", "run").then(() => call.failSpeech(failure));
  if (what === "clip") await call.giveUp();
  // Long enough for the timer of a goodbye to run out. A "bye" whose send was refused has to be
  // taken back, or the call would end here.
  await pass(20_000);
  return { call, transcriptions };
}

describe("failures", () => {
  test("a failure stays on the card until something is heard", async () => {
    const call = await speakingCall();
    await call.failSpeech(new Error("Your voice provider key was rejected."));
    // An empty result is not something heard, so the reason stays readable. The first real word
    // clears it.
    await call.say("");
    expect([phase(), caption()]).toEqual(["listening", "Your voice provider key was rejected."]);
    await call.beginToSay("so");
    expect(caption()).toBe("");
  });

  test("after a failed turn the call listens only once its cue has ended", async () => {
    const cues: string[] = [];
    const ends: (() => void)[] = [];
    const cue = (name: string) => {
      cues.push(name);
      return new Promise<void>((resolve) => ends.push(resolve));
    };
    const call = await scriptedCall({}, { cue });
    async function endCues() {
      // Taking the list empty first means that each cue is ended once, and a cue that starts
      // meanwhile waits for the next round.
      for (const end of ends.splice(0)) end();
      await pass();
    }
    await endCues();
    await call.say("Weather?");
    await call.refuse(new Error("Could not reach the server"));
    // The phase has changed already, but the microphone waits for the cue, which it would
    // otherwise record.
    const meanwhile = [phase(), call.isHearing()];
    await endCues();
    expect([cues, meanwhile, call.isHearing()]).toEqual([
      ["start", "end", "start"],
      ["listening", false],
      true,
    ]);
  });

  test("the third failed turn in a row ends the call with an alert", async () => {
    const call = await scriptedCall(
      {},
      { record: () => Promise.reject(new Error("No microphone")) },
    );
    // The recognizer gives up once. From then on the call records by itself, and each recording
    // fails at once, so the three failures fall into this one step.
    await call.giveUp();
    expect([phase(), alerts.map(({ message }) => message)]).toEqual(["ended", ["No microphone"]]);
    expect(call.spoken()).toEqual(["Call ended. No microphone"]);
  });

  test("a call that nobody can answer any more ends with the reason", async () => {
    const call = await speakingCall();
    await call.lose();
    expect([phase(), alerts]).toMatchObject(["ended", [{ message: "Ada can no longer answer." }]]);
  });

  test("a recognizer that fails after it has worked is tried again", async () => {
    const call = await scriptedCall({ transcribe: false });
    // A word heard proves that the recognizer works. Its later failure is then a passing one, and
    // it is started again although recording isn't allowed.
    await call.beginToSay("so");
    await call.giveUp();
    expect([phase(), caption(), call.isHearing()]).toEqual([
      "listening",
      "Could not hear that.",
      true,
    ]);
  });

  test("a call that can't hear says so, and records once it may", async () => {
    let recordings = 0;
    const record = () => new Promise<null>(() => (recordings += 1));
    const call = await scriptedCall({ transcribe: false }, { record });
    await call.giveUp();
    // A permission for another call changes nothing here: the notice stays and no recording
    // starts.
    setCallProviderTranscribe(true, "another call");
    expect(caption()).toMatch(/^Allow speech recognition/);
    setCallProviderTranscribe(true, call.id);
    // Allowing it takes effect without a pass. The recording stays open, so the count shows a
    // single start.
    expect([caption(), recordings]).toEqual(["", 1]);
  });

  test.each(["send", "speech", "clip"])(
    "a refused consent for a %s mutes the call",
    async (what) => {
      // With "bye", the refused send also has to undo the farewell. The call is muted so that it
      // doesn't ask the same question after the next words, but it doesn't end.
      const { call } = await failConsent(what, new AiConsentBlocked(), "bye");
      expect(getSnapshot()).toMatchObject({
        phase: "listening",
        muted: true,
        caption: AI_CONSENT_REQUIRED,
      });
      expect(call.isHearing()).toBe(false);
    },
  );

  test.each(["send", "speech", "clip"])(
    "a consent for a %s that could not be checked leaves the call listening",
    async (what) => {
      const lost = new Error("Could not reach the server");
      const { call, transcriptions } = await failConsent(
        what,
        new AiConsentBlocked(lost.message, lost),
      );
      expect(getSnapshot()).toMatchObject({
        phase: "listening",
        muted: false,
        caption: lost.message,
      });
      // After a clip the call goes on by recording, without the recognizer. There the second
      // transcription is the sign that it listens again.
      expect(what === "clip" ? transcriptions === 2 : call.isHearing()).toBe(true);
    },
  );
});

describe("the end", () => {
  test.each([
    ["a sentence that has just begun", scriptedCall, "remember the milk", true],
    ["a goodbye", scriptedCall, "okay bye", false],
    ["words said over a reply", speakingCall, "that is enough", true],
    ["the bot's own voice", speakingCall, "rain in the north", false],
  ])("hanging up after %s", async (_what, reach, words, isSent) => {
    const call = await reach();
    await call.beginToSay(words);
    hangUp();
    await pass();
    // While the words are still on their way, the server isn't told of the end. Without words to
    // send, as after a goodbye or an echo, it is told right away.
    expect([phase(), call.sent().includes(words), call.told.length]).toEqual([
      "ended",
      isSent,
      isSent ? 0 : 1,
    ]);
    if (!isSent) return;
    await call.refuse(new Error("Could not reach the server"));
    // The words can't be said again once the call is over, so the alert shows them when the send
    // fails. The server hears of the end then too.
    expect([call.told, alerts.at(-1)?.message]).toEqual([[call.id], words]);
  });

  test("hanging up ends a clip, whose words are sent before the server hears of the end", async () => {
    const transcript = Promise.withResolvers<string>();
    const services = { record: recordUntilHangUp, transcribe: () => transcript.promise };
    const call = await scriptedCall({}, services);
    await call.giveUp();
    hangUp();
    await pass();
    // For the person the call is over at once, while its clip is still being transcribed. Telling
    // the server now would end the call before its last words arrive, so that waits until the send
    // is accepted.
    expect([phase(), call.told]).toEqual(["ended", []]);
    transcript.resolve("remember the milk");
    await pass();
    expect([call.sent(), call.told]).toEqual([["remember the milk"], []]);
    await call.accept("run 1");
    expect(call.told).toEqual([call.id]);
  });

  test("muting ends a clip, whose words are sent", async () => {
    const services = { record: recordUntilHangUp, transcribe: transcribeUntilHangUp };
    const call = await scriptedCall({}, services);
    await call.giveUp();
    // The clip ends early as with hanging up, but the call goes on. The transcription must not get
    // an aborted signal, or it would return an empty text and the words would be lost.
    toggleMute();
    await pass();
    expect([call.sent(), phase()]).toEqual([["remember the milk"], "thinking"]);
  });

  // Nobody is asked for a consent after hanging up, so a missing one is no news for the person.
  // Any other loss of their last words is told.
  test.each([
    [new Error("Could not reach the server"), ["Could not reach the server"]],
    [new AiConsentBlocked(), []],
  ])("a clip that fails after hanging up with %s tells %j", async (failure, told) => {
    const transcript = Promise.withResolvers<string>();
    const services = { record: recordUntilHangUp, transcribe: () => transcript.promise };
    await (await scriptedCall({}, services)).giveUp();
    hangUp();
    transcript.reject(failure);
    await pass();
    expect(alerts.map(({ message }) => message)).toEqual(told);
  });

  test("the server's farewell during a reply is spoken to its end", async () => {
    const call = await speakingCall();
    await call.serverEnds("Not mine", "another call");
    await call.serverEnds("Goodbye");
    // The farewell of another call is ignored. This call's own one replaces the running reply, and
    // the call waits until it has been spoken. The server has ended the call itself, so it isn't
    // told again.
    expect([phase(), call.spoken().slice(1)]).toEqual(["speaking", ["Goodbye"]]);
    await call.finishSpeech();
    expect([phase(), call.told]).toEqual(["ended", []]);
  });

  test.each([true, false])(
    "a farewell during a reply ends the call (answered: %s)",
    async (isAnswered) => {
      const call = await speakingCall();
      await call.say("okay bye");
      await call.accept("run 2");
      // Sending the goodbye doesn't end the call yet: the bot may still answer. The end comes with
      // the end of its answer, or by the timer when no answer comes.
      expect(phase()).toBe("thinking");
      if (isAnswered) await call.reply("Bye", "run 2").then(call.finishSpeech);
      else await pass(20_000);
      expect([phase(), call.told]).toEqual(["ended", [call.id]]);
    },
  );

  test.each(["server", "reply"])(
    "a goodbye over the %s's goodbye ends the call without another message",
    async (whose) => {
      const call = await scriptedCall();
      await call.say("okay bye");
      await call.accept("run 1");
      if (whose === "server") await call.serverEnds("See you soon");
      else await call.reply("See you soon", "run 1");
      await call.say("thanks bye");
      // Both sides have said goodbye, so the second one from the person would only start another
      // round. It isn't sent, and the call doesn't wait for the speech to finish.
      expect([phase(), call.sent()]).toEqual(["ended", ["okay bye"]]);
    },
  );

  const phases = {
    // A cue without an end keeps the call in its opening for as long as the test needs.
    opening: () => scriptedCall({}, { cue: () => new Promise(() => {}) }),
    listening: scriptedCall,
    async thinking() {
      const call = await scriptedCall();
      await call.say("bye");
      await call.accept("run 1");
      return call;
    },
    speaking: speakingCall,
  };
  // The last value is how often the server hears of the end: once, or not at all after a sign-out
  // or a change of server.
  const ways = [
    ["hanging up", endCall, 1],
    ["a claim of the audio", async () => (await claimPlatformAudio({ cancel() {} }))(), 1],
    ["a sign-out", clearSessionToken, 0],
    ["a change of server", () => setCachedApiBase(`https://${crypto.randomUUID()}.example`), 0],
  ] as const;

  describe.each(Object.entries(phases))("while %s", (_phase, reach) => {
    test.each(ways)("%s leaves nothing running", async (_way, end, timesTold) => {
      const call = await reach();
      await end();
      // A reply that was already under way when the call ended must not be spoken, or start a
      // timer or a sound.
      await call.reply("Late", "run 1");
      expect([phase(), [...call.running], vi.getTimerCount()]).toEqual(["ended", [], 0]);
      expect(call.told).toHaveLength(timesTold);
    });
  });

  test("the server hears of the end after the last send, and the next call is left alone", async () => {
    const first = await scriptedCall();
    await first.say("One");
    // Starting another call ends the first one, whose send is still open. Its end is therefore
    // reported later, when the second call is already running.
    await scriptedCall();
    expect(first.told).toEqual([]);
    await first.refuse(new Error("Late"));
    // The late failure belongs to the first call. The second one keeps listening and shows no
    // "Late".
    expect([first.told, phase(), caption()]).toEqual([[first.id], "listening", ""]);
  });

  test("a claim of the audio during a reply ends the call before it listens again", async () => {
    const silence = Promise.withResolvers<void>();
    const stop = vi.spyOn(deviceSpeech, "stop").mockReturnValue(Promise.resolve());
    vi.spyOn(deviceSpeech, "speak").mockReturnValue(new Promise(() => {}));
    await saveDeviceVoiceEnabled(true);
    // The real speech of the services takes part here, because the test is about the order in
    // which the reader, the device and the call stop.
    const { speak } = defaultCallServices();
    const call = await scriptedCall({ greeting: "Hello" }, { speak });
    // The reader is stopped first, and the device takes its time to fall silent.
    stop.mockReturnValue(silence.promise);
    const claim = claimPlatformAudio({ cancel() {} });
    await pass();
    // Stopping the reader settles the greeting's speech, after which a call would normally listen.
    // The claim is still waiting for the device, so the call must have ended by now, or it would
    // open the microphone for a moment.
    const meanwhile = [phase(), call.isHearing()];
    silence.resolve();
    (await claim)();
    expect(meanwhile).toEqual(["ended", false]);
  });

  test("hanging up leaves no speech behind after a consent was refused during a reply", async () => {
    const call = await scriptedCall();
    await call.say("One");
    // A reply is being spoken while the newer send is still open, so the refused consent meets a
    // call that has both. Ending it must stop the speech as well.
    await call.reply("Of the turn before", "run 0");
    await call.refuse(new AiConsentBlocked());
    endCall();
    expect([...call.running]).toEqual([]);
  });

  test("no call starts while the audio is claimed", async () => {
    const release = await claimPlatformAudio({ cancel() {} });
    // The error is thrown at once, before any call exists. The claim is given back afterwards,
    // since it would keep later calls from starting.
    expect(() => startCall({ botId: "ada", botName: "Ada" })).toThrow("语音设备正在使用中");
    release();
  });
});
