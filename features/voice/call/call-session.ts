import { platformAudioBusy, registerAudioStopper } from "#client/audio/audio-owner.ts";
import { releaseWaitSound } from "../sounds/call-sounds.ts";
import { type CallServices, defaultCallServices } from "./call-services.ts";
import { type Call, type CallStartOptions, createCall } from "./call.ts";
import { recordingsSettled } from "./clips.ts";
import { stopAndWait } from "./recognizer.ts";

/** The app has one call at a time. One that has ended does nothing any more. */
let latest: Call | undefined;

registerAudioStopper(async () => {
  const recognizerStopped = stopAndWait();
  endCall();
  releaseWaitSound();
  await Promise.all([recordingsSettled(), recognizerStopped]);
});

/** Ends the call that runs, and returns the new one's id. Throws while the audio is claimed. */
export function startCall(
  options: CallStartOptions,
  overrides: Partial<CallServices> = {},
): string {
  if (platformAudioBusy()) throw new Error("语音设备正在使用中");
  endCall();
  latest = createCall(options, { ...defaultCallServices(), ...overrides });
  return latest.id;
}

export const endCall = (): void => latest?.end();
/** What was heard so far is still sent. */
export const hangUp = (): void => latest?.hangUp();
export const toggleMute = (): void => latest?.toggleMute();
export const toggleTranscript = (): void => latest?.toggleTranscript();

/** With a call id, only when that call is still the current one. */
export function setCallProviderTranscribe(isAllowed: boolean, callId?: string): void {
  if (callId === undefined || callId === latest?.id) latest?.allowTranscription(isAllowed);
}
