import { writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, type LaunchOptions, type Page } from "@playwright/test";
import { wav } from "#service/agent/media.ts";

type Launch = { launchOptions: LaunchOptions };

/** For `test.use`: the browser has a microphone into which someone talks for a second, and pauses for two. */
export const withMicrophone = {
  launchOptions: (
    { launchOptions }: Launch,
    use: (options: LaunchOptions) => Promise<void>,
  ): Promise<void> =>
    use({ ...launchOptions, args: [...(launchOptions.args ?? []), ...fakeMicrophone()] }),
};

function fakeMicrophone(): string[] {
  const samples = Uint8Array.from({ length: 3 * 8000 }, (_, index) => {
    const time = index / 8000;
    // A steady tone would be taken for noise and filtered out.
    const phase = 2 * Math.PI * (180 * time + 4 * Math.sin(7 * time));
    const vowel = [1, 2, 3, 4].reduce((sum, overtone) => sum + Math.sin(overtone * phase), 0);
    return 128 + (time < 1 ? 25 * Math.abs(Math.sin(12 * time)) * vowel : 0);
  });
  const file = join(tmpdir(), "velmorix-test-microphone.wav");
  writeFileSync(file, wav(samples));
  return [
    "--use-fake-device-for-media-stream",
    "--use-fake-ui-for-media-stream",
    `--use-file-for-fake-audio-capture=${file}`,
  ];
}

/** Waits until the open microphone has taken in this much more sound. */
export async function hear(page: Page, milliseconds: number) {
  const heard = () => page.evaluate(() => soundHeard());
  const before = await heard();
  await expect.poll(heard).toBeGreaterThan(before + milliseconds);
}

declare global {
  /** In milliseconds, by the microphone that was opened last. */
  var soundHeard: () => number;
  /**
   * The names of what holds the microphone, the speaker or a connection right now. It keeps "refused"
   * once a sound was.
   */
  var liveAudio: () => string[];
  var unplugMicrophone: () => void;
  /** How many clips and chunks have been played to their end. */
  var soundsPlayed: number;
  var scripted: { spoken: string[]; finishSpeech(): void; say(text: string): boolean };
}

/**
 * Call before the page opens. Returns a function that asks the browser what is live. Sounds are held to
 * the rules of Safari, which are the strictest.
 */
export async function watchAudio(page: Page) {
  await page.addInitScript(() => {
    const known: [name: string, isLive: () => boolean][] = [];
    globalThis.liveAudio = () => [
      ...new Set(known.flatMap(([name, isLive]) => (isLive() ? name : []))),
    ];
    globalThis.soundsPlayed = 0;

    const pressed = new WeakSet<object>();
    function isAllowed(sound: object) {
      if (globalThis.event?.type === "click") pressed.add(sound);
      return pressed.has(sound);
    }
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = async function playAllowed() {
      if (isAllowed(this)) return play.call(this);
      known.push(["refused", () => true]);
      throw new DOMException("Not played in the course of a press", "NotAllowedError");
    };
    class StrictContext extends AudioContext {
      constructor() {
        super();
        if (!isAllowed(this)) void this.suspend();
      }
      override async resume() {
        const isCapturing = liveAudio().includes("microphone");
        await (isAllowed(this) || isCapturing ? super.resume() : new Promise(() => {}));
      }
    }

    function watch<Made extends EventTarget>(
      Class: new (...given: never[]) => Made,
      name: string,
      isLive: (made: Made) => boolean,
    ) {
      return new Proxy(Class, {
        construct(target, given: never[]) {
          const made = new target(...given);
          known.push([name, () => isLive(made)]);
          made.addEventListener("ended", () => (globalThis.soundsPlayed += 1));
          return made;
        },
      });
    }
    Object.assign(globalThis, {
      Audio: watch(Audio, "player", (player) => player.hasAttribute("src")),
      AudioBufferSourceNode: watch(AudioBufferSourceNode, "chunk", () => false),
      AudioContext: watch(StrictContext, "context", ({ state }) => state !== "closed"),
      MediaRecorder: watch(MediaRecorder, "recorder", ({ state }) => state !== "inactive"),
      WebSocket: watch(WebSocket, "socket", ({ readyState }) => readyState !== WebSocket.CLOSED),
    });

    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      globalThis.soundHeard = () => Object(stream.getTracks()[0]).stats.deliveredFramesDuration;
      globalThis.unplugMicrophone = () => {
        for (const track of stream.getTracks()) {
          track.stop();
          track.dispatchEvent(new Event("ended"));
        }
      };
      for (const track of stream.getTracks())
        known.push(["microphone", () => track.readyState === "live"]);
      return stream;
    };
  });
  return () => page.evaluate(() => liveAudio());
}

/** Headless Chromium can neither speak nor recognize. These engines do what the test says. */
export async function scriptSpeech(page: Page) {
  await page.addInitScript(() => {
    const running = new Set<EventTarget>();
    let speaking: SpeechSynthesisUtterance | undefined;

    class Recognition extends EventTarget {
      start() {
        running.add(this);
        setTimeout(() => this.dispatchEvent(new Event("start")));
      }
      abort() {
        if (running.delete(this)) setTimeout(() => this.dispatchEvent(new Event("end")));
      }
    }
    Object.assign(globalThis, { SpeechRecognition: Recognition });

    globalThis.scripted = {
      spoken: [],
      finishSpeech() {
        speaking?.dispatchEvent(new Event("end"));
        speaking = undefined;
      },
      say(transcript) {
        const results = [Object.assign([{ transcript }], { isFinal: false })];
        for (const each of running)
          each.dispatchEvent(Object.assign(new Event("result"), { resultIndex: 0, results }));
        return running.size > 0;
      },
    };
    Object.defineProperty(speechSynthesis, "speaking", { get: () => speaking !== undefined });
    speechSynthesis.cancel = scripted.finishSpeech;
    // As on iPhones: nothing is said until the page has spoken in the course of a press.
    let maySpeak = false;
    speechSynthesis.speak = (utterance) => {
      maySpeak ||= globalThis.event?.type === "click";
      if (!maySpeak || utterance.text === "") return;
      speaking = utterance;
      scripted.spoken.push(utterance.text);
    };
  });
  return {
    lastSpoken: () => page.evaluate(() => scripted.spoken.at(-1)),
    finishSpeech: () => page.evaluate(() => scripted.finishSpeech()),
    /** Waits until the app listens. */
    say: (text: string) => page.waitForFunction((words) => scripted.say(words), text),
  };
}
