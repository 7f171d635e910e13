import { setAudioModeAsync } from "expo-audio";

export interface AudioMode {
  allowsRecording?: boolean;
  interruptionMode?: "mixWithOthers";
  shouldPlayInBackground?: boolean;
}

/** In every mode the app sounds although the phone is set to silent: someone has asked to hear it. */
export const setAudioMode = (mode: AudioMode): Promise<void> =>
  setAudioModeAsync({ ...mode, playsInSilentMode: true });
