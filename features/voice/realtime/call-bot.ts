/*
 * Connects a realtime voice session to this device's audio, its socket and the server. The chat
 * context is captured at once, and both the preparation and the ticket request wait for that one
 * capture, so they speak for the same context. Leaving the app or the context closes the session,
 * and the end of the session in turn removes the watches.
 */
import { rpc } from "#client/api/rpc.ts";
import { claimPlatformAudio } from "#client/audio/audio-owner.ts";
import { openSocket } from "#platform/device/socket.ts";
import type { VoiceAudio } from "#platform/media/voice-audio.ts";
import {
  captureVoiceContext,
  type VoiceContext,
  watchForeground,
  watchVoiceContext,
} from "../voice-context.ts";
import { playPlatformCallPrelude } from "./prelude.ts";
import { type CallText, type PlatformCallState, startPlatformVoiceSession } from "./session.ts";

/** A realtime call with this device and server. It ends when the app or the chat context is left. */
export function callBot(
  botId: string,
  audio: VoiceAudio,
  onState: (state: PlatformCallState) => void,
  onText: (text: CallText) => void,
) {
  const watches = new AbortController();
  // `session` is assigned further down, so this may run only after `startPlatformVoiceSession` has
  // returned.
  const hangUp = () => void session.close();
  const askForMicrophone = watchForeground(hangUp, watches.signal);
  const capturing = captureVoiceContext(watches.signal);
  capturing.catch(() => {}); // `prepare` meets the failure
  let context: VoiceContext | undefined;

  async function prepare(signal: AbortSignal) {
    context = await capturing;
    // The call may have ended during the capture, and the microphone must not be asked for then.
    if (signal.aborted) return;
    watchVoiceContext(context.current, hangUp, signal);
    const { isInBackground } = await askForMicrophone();
    if (isInBackground) throw new Error("请在前台拨打电话");
  }

  async function ticket(signal: AbortSignal) {
    const { requestContext } = await capturing;
    const input = { botId, mode: "realtime" } as const;
    const granted = await rpc("voice/startStream", input, { requestContext, signal });
    // Replacing just the leading "http" turns http into ws and https into wss, so the socket is as
    // encrypted as the API.
    const origin = new URL(requestContext.apiBase).origin.replace(/^http/, "ws");
    // A path that doesn't begin with a slash could name another host.
    if (!granted.path.startsWith("/")) throw new Error("语音响应无效");
    return { url: `${origin}${granted.path}`, ticket: granted.ticket };
  }

  const session = startPlatformVoiceSession(
    {
      audio,
      claim: (cancel) => claimPlatformAudio({ cancel }),
      prepare,
      prelude: playPlatformCallPrelude,
      ticket,
      // Until the capture is done there is no context, and the check passes without a result.
      check: () => context?.check(),
      socketFactory: openSocket,
    },
    (state) => {
      if (state.phase === "ended") watches.abort();
      onState(state);
    },
    onText,
  );
  return session;
}
