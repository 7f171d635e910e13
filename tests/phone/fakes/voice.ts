/*
 * Stands in for the phone's sound, speech and speech recognition, with no real audio involved. The
 * three fakes each register a native module on the device and return a record of what the app did
 * with it, which a test reads and, for audio and recognition, also alters to steer what happens
 * next. The app's calls enter through the module's methods, and answers go back as promises or as
 * emitted events that come a little later.
 */
import { fake } from "../device.ts";
import { files } from "./files.ts";

/** Players that finish at once, and a microphone into which someone says a word for each recording. */
export const audio = fake((device) => {
  const state = {
    players: 0,
    recorders: 0,
    played: new Array<string>(),
    formats: new Array<string>(),
    /** How many words the recorders have heard. */
    words: 0,
    breakRecording: () => {},
    /** Those that keep other apps' music paused. */
    inFocus: new Set<object>(),
    /** The person leaves the app once they have spoken, so the system pauses the recording. */
    pausesRecordings: false,
  };

  class AudioPlayer extends device.SharedObject {
    uri: string;
    keepsFocus: boolean;
    constructor({ uri }: { uri: string }, _interval: number, keepsFocus: boolean) {
      super();
      this.uri = uri;
      this.keepsFocus = keepsFocus;
      state.players += 1;
    }
    play() {
      state.played.push(this.uri);
      state.inFocus.add(this);
      // The pause comes before the event, so a player that does not keep its focus has already
      // left `inFocus` when listeners learn that it has finished.
      setTimeout(() => {
        this.pause();
        this.emit("playbackStatusUpdate", { didJustFinish: true });
      }, 50);
    }
    pause() {
      // A player built with `keepsFocus` stays in the set after it ends or is paused, and leaves
      // it on `release`.
      if (!this.keepsFocus) state.inFocus.delete(this);
    }
    seekTo() {
      return device.own(device.soon());
    }
    override release() {
      state.players -= 1;
      state.inFocus.delete(this);
    }
  }

  class AudioRecorder extends device.SharedObject {
    uri = "";
    isRecording = false;
    levels = [-10];
    constructor({ outputFormat }: { outputFormat: string }) {
      super();
      state.recorders += 1;
      state.formats.push(outputFormat);
    }
    prepareToRecordAsync() {
      // The recording gets a path of its own in the fake file system, so two recordings do not
      // overwrite each other.
      this.uri = files.of({ device }).put(`/cache/Audio/${crypto.randomUUID()}`, "recorded sound");
      return device.own(device.soon());
    }
    record() {
      this.isRecording = true;
      // This belongs to whichever recorder started last. Before the first recording it does
      // nothing.
      state.breakRecording = () => this.emit("recordingStatusUpdate", { hasError: true });
    }
    getStatus() {
      if (!this.isRecording) return device.own({});
      // The list holds one level, so the first poll while recording yields -10 and counts a word.
      // Later polls fall back to -160 and count none.
      const metering = this.levels.shift() ?? -160;
      if (metering > -160) state.words += 1;
      // With the flag set, the first poll empties the list and so ends the recording. The next
      // poll then returns an object without `metering`.
      if (state.pausesRecordings) this.isRecording = this.levels.length > 0;
      return device.own({ metering });
    }
    stop() {
      this.isRecording = false;
      return device.own(device.soon());
    }
    override release() {
      state.recorders -= 1;
    }
  }

  const permission = () => device.soon({ granted: true, status: "granted" });
  device.expoModule("ExpoAudio", {
    AudioPlayer,
    AudioRecorder,
    getRecordingPermissionsAsync: permission,
    requestRecordingPermissionsAsync: permission,
  });
  return state;
});

/** Text to speech with one offline voice. */
export const speech = fake((device) => {
  const spoken: { text: string; voice: string | undefined }[] = [];
  const module = device.expoModule("ExpoSpeech", {
    getVoices: async () => [{ identifier: "en-us-x-sfg-local", language: "en-US" }],
    async speak(id: string, text: string, { voice }: { voice?: string }) {
      spoken.push({ text, voice });
      void device.soon().then(() => module.emit("Exponent.speakingDone", { id }));
    },
    stop: () => device.soon(),
  });
  return spoken;
});

export const recognition = fake((device) => {
  const state = {
    isAvailable: true,
    isListening: false,
    // `module` is declared further down. That works because it is read when a test calls `hear`,
    // by which time it has been assigned.
    hear: (transcript: string) =>
      module.emit("result", { isFinal: true, results: [{ transcript }] }),
  };
  function change(isListening: boolean) {
    // The state changes at once, while the app hears of it through the event that follows.
    state.isListening = isListening;
    void device.soon().then(() => module.emit(isListening ? "start" : "end", null));
  }
  const module = device.expoModule("ExpoSpeechRecognition", {
    isRecognitionAvailable: () => state.isAvailable,
    requestPermissionsAsync: () => device.soon({ granted: true }),
    start: () => change(true),
    abort: () => change(false),
  });
  return state;
});
