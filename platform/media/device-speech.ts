import * as Speech from "expo-speech";
import { requestDeadline, withAbort } from "#shared/net/cancellation.ts";

export interface DeviceVoice {
  identifier: string;
  name?: string;
  /** A language tag. */
  language: string;
  quality?: string;
  requiresNetwork?: boolean;
  localService?: boolean;
}

/** The device's own text to speech. */
export interface DeviceSpeech {
  /**
   * Resolves when the text has been said or was stopped. Without a voice, the default one speaks: that
   * of the language, if a tag is given.
   */
  speak(text: string, voice?: string, language?: string): Promise<void>;
  stop(): Promise<void>;
  voices(): Promise<DeviceVoice[]>;
}

/** Android refuses a text when the engine has ended unseen, and the library passes over that. */
const BEGINS_WITHIN_MS = 15_000;
/** Nor does an engine that has ended answer. One that has to start first takes a second or two. */
const VOICES_WITHIN_MS = 5000;

export const deviceSpeech: DeviceSpeech = {
  speak: (text, voice, tag) =>
    new Promise<void>((resolve, reject) => {
      // Without a message, the caller's own text is shown.
      const waiting = setTimeout(() => reject(new Error("")), BEGINS_WITHIN_MS);
      const onStart = () => clearTimeout(waiting);
      const end = () => {
        clearTimeout(waiting);
        resolve();
      };
      const language = tag?.split("-", 1)[0]; // Android's part of the library takes no region
      const reports = { onStart, onDone: end, onStopped: end, onError: reject };
      Speech.speak(text, { voice, language, ...reports });
    }),
  stop: async () => Speech.stop(),
  async voices() {
    const { signal, dispose } = requestDeadline(
      VOICES_WITHIN_MS,
      "No answer from the speech engine",
    );
    return withAbort(Speech.getAvailableVoicesAsync(), signal).finally(dispose);
  },
};
