/*
 * Gives one utterance at a time a hosted voice: the server renders it to bytes, which go into a
 * cache file and are played from there until the clip finishes, fails or is stopped. The session
 * links the reader to the clip that is sounding. It receives that clip's controls when playback
 * begins and loses them at the end, so a pause outlives a clip and an abort reaches the current
 * player. Playbacks also sit in a shared set until their player and file have been dealt with,
 * which is what a claim of the audio waits for.
 */
import type { ApiRequestContext } from "#client/api/request-context.ts";
import { platformAudioBusy, releaseOwnedAudioPlayer } from "#client/audio/audio-owner.ts";
import { createOwnedAudioPlayer } from "#client/audio/owned-player.ts";
import { errorText } from "#client/errors/error-text.ts";
import { t } from "#i18n/t.ts";
import { type FilePath, files } from "#platform/device/files.ts";
import { setAudioMode } from "#platform/media/audio-mode.ts";
import type { AudioPlayer } from "#platform/media/audio-player.ts";
import { bytesToBase64 } from "#shared/net/base64.ts";
import { requestDeadline } from "#shared/net/cancellation.ts";
import {
  readVoiceAudio,
  readVoiceError,
  VOICE_RESPONSE_TIMEOUT_MS,
} from "#shared/voice/voice-responses.ts";
import { postVoice, voiceRefusal } from "../voice-request.ts";

/** A player that neither starts nor ends would hold the reader, and a call, for ever. */
const START_WATCHDOG_MS = 15_000;
const MAX_WATCHDOG_MS = 120_000;
const WATCHDOG_MARGIN_MS = 8000;

interface ClipControls {
  pause(): void;
  resume(): void;
  stopNow(): void;
}

/** One text in a hosted voice. It remembers a pause from one clip to the next. */
export class HostedSession {
  isPaused = false;
  private player: ClipControls | undefined;
  private readonly signal: AbortSignal;

  constructor(signal: AbortSignal) {
    this.signal = signal;
    // Looks the player up at the moment of the abort, so one listener serves the clips of a whole
    // text. Between two clips there is nothing to stop, and `isStopped` keeps the next from
    // starting.
    signal.addEventListener("abort", () => this.player?.stopNow());
  }

  get isStopped(): boolean {
    return this.signal.aborted || platformAudioBusy();
  }

  setPlayer(player: ClipControls | undefined): void {
    this.player = player;
  }

  pause(): void {
    this.isPaused = true;
    this.player?.pause();
  }

  resume(): void {
    this.isPaused = false;
    this.player?.resume();
  }
}

/** Has the server make a clip of one utterance. */
export async function renderUtterance(
  request: { text: string },
  context: ApiRequestContext,
  stop: AbortSignal,
): Promise<Uint8Array> {
  const fallback = t("Could not speak that.");
  const { signal, dispose } = requestDeadline(
    VOICE_RESPONSE_TIMEOUT_MS,
    "Voice request timed out.",
    stop,
  );
  try {
    const response = await postVoice("speak", request, context, signal).catch((error: unknown) => {
      // Once the deadline or `stop` has fired, the signal's own reason is thrown instead of the
      // request's error.
      throw signal.aborted ? signal.reason : new Error(errorText(error, fallback));
    });
    if (!response.ok) throw voiceRefusal(await readVoiceError(response, signal), fallback);
    // The `await` matters: without it, `finally` would drop the deadline before the body had been
    // read.
    return await readVoiceAudio(response, signal);
  } finally {
    dispose();
  }
}

const clipsInFlight = new Set<Promise<void>>();

/** Resolves when no clip has a player or a file any more. */
export const clipsSettled = () => Promise.allSettled(clipsInFlight);

export function playMpeg(clip: Uint8Array, session: HostedSession, inBackground: boolean) {
  const playing = playFromFile(clip, session, inBackground);
  // The set holds the playback itself and not the promise returned below, so the same value must
  // be used to remove it.
  clipsInFlight.add(playing);
  return playing.finally(() => clipsInFlight.delete(playing));
}

async function playFromFile(clip: Uint8Array, session: HostedSession, inBackground: boolean) {
  if (session.isStopped) return;
  await setAudioMode({ interruptionMode: "mixWithOthers", shouldPlayInBackground: inBackground });
  // The reading may have been stopped while the audio mode was being set.
  if (session.isStopped) return;
  const path: FilePath = `cache/velmorix-voice-${Date.now()}.mp3`;
  let player: AudioPlayer | undefined;
  try {
    files.writeBase64(path, bytesToBase64(clip));
    player = createOwnedAudioPlayer(files.address(path));
    await playToEnd(player, session);
  } finally {
    // Two separate calls, so that a failed release doesn't keep the file from being removed.
    quietly(() => player && releaseOwnedAudioPlayer(player));
    quietly(() => files.remove(path));
  }
}

function quietly(cleanUp: () => void) {
  try {
    cleanUp();
  } catch {
    // The clip's own outcome is what counts.
  }
}

async function playToEnd(player: AudioPlayer, session: HostedSession): Promise<void> {
  let watchdog: ReturnType<typeof setTimeout> | undefined;
  let reports: { remove(): void } | undefined;
  try {
    await new Promise<void>((resolve, reject) => {
      // A player's own reasons are codes. An empty clip fails here too.
      const fail = (cause?: unknown) =>
        reject(new Error(t("Could not play that clip."), { cause }));
      function watch(milliseconds: number) {
        clearTimeout(watchdog);
        watchdog = setTimeout(() => fail(), milliseconds);
      }
      function resume() {
        watch(START_WATCHDOG_MS);
        player.play();
      }
      function pause() {
        // A paused clip makes no progress, so no time limit may run against it.
        clearTimeout(watchdog);
        player.pause();
      }
      reports = player.addListener("playbackStatusUpdate", (status) => {
        if (status.error || status.playbackState === "failed") fail(status.error);
        else if (status.didJustFinish) resolve();
        else if (status.playing && status.duration > 0 && !session.isPaused) {
          // A clip of 3.2 s gets 3200 + 8000 = 11,200 ms, counted from this report. From 112 s on,
          // the upper limit of 120,000 ms applies.
          watch(Math.min(MAX_WATCHDOG_MS, Math.ceil(status.duration * 1000) + WATCHDOG_MARGIN_MS));
        }
      });
      function stopNow() {
        // A stop is no failure, so the promise resolves, and it does so first: an error reported
        // during the pause then changes nothing.
        resolve();
        pause();
      }
      session.setPlayer({ pause, resume, stopNow });
      // In a session that is already paused, the clip waits here without a watchdog until `resume`
      // is called.
      if (!session.isPaused) resume();
    });
  } finally {
    clearTimeout(watchdog);
    reports?.remove();
    session.setPlayer(undefined);
  }
}
