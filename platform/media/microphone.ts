import {
  AudioModule,
  getRecordingPermissionsAsync,
  RecordingPresets,
  requestRecordingPermissionsAsync,
} from "expo-audio";
import { File } from "expo-file-system";
import { Platform } from "react-native";

const SILENCE_DB = -160;

/** "clip" is of high quality and has a level; "dictation" is small. */
export type RecordingKind = "clip" | "dictation";

/** A temporary file. Whoever gets it removes it. */
export interface Recording {
  mimeType: string;
  size(): number;
  readBase64(): Promise<string>;
  /** Never fails. */
  remove(): void;
}

/** Good for one recording. */
export interface Recorder {
  /** May open the microphone: call `stop` afterwards, whatever happens. */
  prepare(): Promise<void>;
  record(limitSeconds?: number): void;
  /** In dB, where the device measures it. */
  level(): number | undefined;
  /** Closes the microphone and releases the recorder. Call it once. It never fails. */
  stop(): Promise<Recording | undefined>;
}

export interface Microphone {
  isAllowed(): Promise<boolean>;
  /** Asks the person, unless they have answered before. */
  requestPermission(): Promise<boolean>;
  /** `onLost` tells that the recording has ended by itself. `stop` gives what there is of it. */
  newRecorder(kind: RecordingKind, onLost: () => void): Recorder;
}

export const microphone: Microphone = {
  isAllowed: async () => (await getRecordingPermissionsAsync()).granted,
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
  newRecorder(kind, onLost) {
    const recorder = new AudioModule.AudioRecorder(recorderOptions(kind));
    // When a headset goes, the system records on with the phone's own microphone.
    const reports = recorder.addListener("recordingStatusUpdate", (status) => {
      if (status.hasError || status.mediaServicesDidReset) onLost();
    });
    return {
      prepare: () => recorder.prepareToRecordAsync(),
      record: (forDuration) => recorder.record(forDuration === undefined ? {} : { forDuration }),
      // The system pauses a recording while the app is away. Nothing is heard then.
      level: () => (recorder.isRecording ? recorder.getStatus().metering : SILENCE_DB),
      async stop() {
        reports.remove();
        let uri: string | null = null;
        try {
          uri = recorder.uri;
          // Also a paused one: only this completes the file.
          await recorder.stop();
          uri = recorder.uri || uri;
        } catch {
          // Whatever it refuses, the recorder still has to be released and its file to go.
        }
        recorder.release();
        return uri ? recordingAt(uri, kind === "clip" ? "audio/m4a" : "audio/aac") : undefined;
      },
    };
  },
};

/** The native recorder takes one flat record, with the settings of its own platform mixed in. */
function recorderOptions(kind: RecordingKind) {
  const { android, ios, web, ...common } = RecordingPresets.HIGH_QUALITY;
  const isAndroid = Platform.OS === "android";
  const preset = { ...common, ...(isAndroid ? android : ios), isMeteringEnabled: kind === "clip" };
  if (kind === "clip") return preset;
  const small = { extension: ".aac", sampleRate: 16_000, numberOfChannels: 1, bitRate: 64_000 };
  return { ...preset, ...small, ...(isAndroid && { outputFormat: "aac_adts" }) };
}

function recordingAt(uri: string, mimeType: string): Recording {
  return {
    mimeType,
    size: () => new File(uri).size,
    readBase64: async () => new File(uri).base64(),
    remove() {
      try {
        new File(uri).delete();
      } catch {
        // The file lies in the cache, which the system clears.
      }
    },
  };
}
