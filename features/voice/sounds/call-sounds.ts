import { releaseOwnedAudioPlayer } from "#client/audio/audio-owner.ts";
import { createOwnedAudioPlayer } from "#client/audio/owned-player.ts";
import type { AudioPlayer } from "#platform/media/audio-player.ts";
import { requestDeadline } from "#shared/net/cancellation.ts";
import { isOnOrUnreadable, loadCallSoundsEnabled, loadWaitSoundEnabled } from "../preferences.ts";
import { cueSounds, waitSounds } from "./sound-files.ts";
import { nextWaitUnit, WAIT_PATTERNS, type WaitUnit } from "./wait-units.ts";

export type CallCue = keyof typeof cueSounds;

const MAX_CUE_MS = 1600;
const FADE_STEPS = 6;
const FADE_STEP_MS = 25;

/** Aborted by a release, so that whatever began before it makes no player afterwards. */
let epoch = new AbortController();
/** Of the waiting sound, from its start to its stop. */
let run: AbortController | undefined;
const waitPlayers = new Map<string, AudioPlayer>();
let lastPattern = 0;
let sounding: AudioPlayer | undefined;
let fade: { timer: ReturnType<typeof setInterval>; player: AudioPlayer } | undefined;

/** Resolves when the cue has ended. */
export async function playCallCue(cue: CallCue): Promise<void> {
  const released = epoch.signal;
  if (!(await isOnOrUnreadable(loadCallSoundsEnabled)) || released.aborted) return;
  const player = createOwnedAudioPlayer(cueSounds[cue]);
  const { signal, dispose } = requestDeadline(MAX_CUE_MS, "", released);
  try {
    await playOnce(player, signal);
  } finally {
    dispose();
    releaseOwnedAudioPlayer(player);
  }
}

/** Resolves at the end of the sound or at the abort, which leaves the player as it is. */
function playOnce(player: AudioPlayer, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const reports = player.addListener("playbackStatusUpdate", ({ didJustFinish }) => {
      if (didJustFinish) finish();
    });
    function finish() {
      reports.remove();
      signal.removeEventListener("abort", finish);
      resolve();
    }
    signal.addEventListener("abort", finish);
    player.play();
  });
}

function waitPlayer({ tone, pattern }: WaitUnit): AudioPlayer {
  const key = `${tone}-${pattern}`;
  const player =
    waitPlayers.get(key) ?? createOwnedAudioPlayer(waitSounds[tone][pattern - 1] ?? null);
  waitPlayers.set(key, player);
  return player;
}

export async function preloadWaitSound(): Promise<void> {
  const released = epoch.signal;
  if (!(await isOnOrUnreadable(loadWaitSoundEnabled)) || released.aborted) return;
  for (const tone of ["wood", "hollow"] as const) {
    for (let pattern = 1; pattern <= WAIT_PATTERNS; pattern += 1) waitPlayer({ tone, pattern });
  }
}

/** Plays unit after unit, until it is stopped or released. */
export async function startWaitSound(): Promise<void> {
  run?.abort();
  run = new AbortController();
  const { signal } = run;
  if (!(await isOnOrUnreadable(loadWaitSoundEnabled))) return;
  while (!signal.aborted) {
    const unit = nextWaitUnit(lastPattern);
    const player = waitPlayer(unit);
    endFade();
    sounding = player;
    player.volume = 1;
    await player.seekTo(0);
    if (signal.aborted) return;
    lastPattern = unit.pattern;
    await playOnce(player, signal);
  }
}

/** Fades the waiting sound out. */
export function stopWaitSound(): void {
  run?.abort();
  const player = sounding;
  sounding = undefined;
  if (!player) return;
  endFade();
  let step = 0;
  const timer = setInterval(() => {
    step += 1;
    player.volume = 1 - step / FADE_STEPS;
    if (step === FADE_STEPS) endFade();
  }, FADE_STEP_MS);
  fade = { timer, player };
}

function endFade() {
  if (!fade) return;
  const { timer, player } = fade;
  fade = undefined;
  clearInterval(timer);
  player.pause();
  player.volume = 1;
}

/** Silences cues and waiting sound at once, and frees their players. */
export function releaseWaitSound(): void {
  run?.abort();
  epoch.abort();
  epoch = new AbortController();
  endFade();
  sounding = undefined;
  lastPattern = 0;
  for (const player of waitPlayers.values()) releaseOwnedAudioPlayer(player);
  waitPlayers.clear();
}
