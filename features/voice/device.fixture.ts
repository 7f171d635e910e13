import { beforeEach } from "vitest";
import type { DeviceSpeech, DeviceVoice } from "#platform/media/device-speech.ts";
import type { Microphone } from "#platform/media/microphone.ts";
import { createListeners } from "#shared/state/listeners.ts";

/*
 * Stands in for the device's players, voice and microphone:
 *
 *   vi.mock("#platform/media/audio-player.ts", () => import("../device.fixture.ts"));
 */

const fresh = () => ({
  /** Those that haven't been released. */
  players: new Set<ReturnType<typeof newAudioPlayer>>(),
  voices: [] as DeviceVoice[],
  spoken: [] as {
    text: string;
    voice: string | undefined;
    language: string | undefined;
    finish: () => void;
  }[],
  isSpeaking: false,
  allowsMicrophone: true,
  isMicrophoneOpen: false,
  unplugMicrophone: () => {},
  /** One for each reading of the level; silence after the last. */
  levels: [] as number[],
  recordingFiles: 0,
});

export const device = fresh();
beforeEach(() => void Object.assign(device, fresh()));

export const playing = () => [...device.players].filter(({ isPlaying }) => isPlaying);

export function newAudioPlayer(source: unknown) {
  const reports = createListeners<[status: object]>();
  const player = {
    source,
    volume: 1,
    isPlaying: false,
    play: () => void (player.isPlaying = true),
    pause: () => void (player.isPlaying = false),
    seekTo: async () => {},
    release(): void {
      device.players.delete(player);
    },
    addListener: (_name: string, listener: (status: object) => void) => ({
      remove: reports.subscribe(listener),
    }),
    report: reports.notify,
    finish() {
      player.isPlaying = false;
      reports.notify({ didJustFinish: true });
    },
  };
  device.players.add(player);
  return player;
}

/** Like some engines, it reports nothing of speech that was stopped. */
export const deviceSpeech: DeviceSpeech = {
  speak: (text, voice, language) =>
    new Promise((finish) => {
      device.isSpeaking = true;
      device.spoken.push({ text, voice, language, finish });
    }),
  stop: async () => void (device.isSpeaking = false),
  voices: async () => device.voices,
};

export const microphone: Microphone = {
  isAllowed: async () => device.allowsMicrophone,
  requestPermission: async () => device.allowsMicrophone,
  newRecorder: (_kind, onLost) => ({
    async prepare() {
      device.isMicrophoneOpen = true;
      device.unplugMicrophone = onLost;
    },
    record() {},
    level: () => device.levels.shift() ?? -120,
    async stop() {
      device.isMicrophoneOpen = false;
      device.recordingFiles += 1;
      const remove = () => void (device.recordingFiles -= 1);
      return { mimeType: "audio/aac", size: () => 3, readBase64: async () => "AAAA", remove };
    },
  }),
};
