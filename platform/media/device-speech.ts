import * as Speech from "expo-speech";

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
  /** Resolves when the text has been said or was stopped. Without a voice, the default one speaks. */
  speak(text: string, voice?: string): Promise<void>;
  stop(): Promise<void>;
  voices(): Promise<DeviceVoice[]>;
}

export const deviceSpeech: DeviceSpeech = {
  speak: (text, voice) =>
    new Promise((resolve, reject) => {
      const end = () => resolve();
      Speech.speak(text, { voice, onDone: end, onStopped: end, onError: reject });
    }),
  stop: async () => Speech.stop(),
  voices: async () => Speech.getAvailableVoicesAsync(),
};
