import { createTaskQueue } from "../session/task-queue.ts";

/** Who needs microphone and speaker alone. */
export interface PlatformAudioOwner {
  /** Ends that use. Someone else is waiting for it. */
  cancel: () => void | Promise<void>;
}

type Stop = () => void | Promise<void>;

let pendingClaims = 0;
let owner: PlatformAudioOwner | undefined;
let holds = 0;
let idleCleanup: Stop | undefined;
const stoppers = new Set<Stop>();
const queueClaim = createTaskQueue();
const queueIdleCheck = createTaskQueue();

/** Ask before starting a sound. */
export const platformAudioBusy = (): boolean => pendingClaims > 0 || owner !== undefined;

/** For those whose sound has to end whenever someone claims the audio. */
export function registerAudioStopper(stop: Stop): () => void {
  stoppers.add(stop);
  return () => void stoppers.delete(stop);
}

/** Runs when nobody uses the audio any more. */
export function registerAudioIdleCleanup(cleanUp: Stop): void {
  idleCleanup = cleanUp;
}

/** Resolves, once everything else is silent, with what gives the audio back. */
export async function claimPlatformAudio(next: PlatformAudioOwner): Promise<() => void> {
  pendingClaims += 1;
  try {
    return await queueClaim(async () => {
      await queueIdleCheck(async () => {});
      await owner?.cancel();
      for (const stop of stoppers) await stop();
      owner = next;
      return () => {
        if (owner !== next) return;
        owner = undefined;
        checkIdle();
      };
    });
  } finally {
    pendingClaims -= 1;
    checkIdle(); // after a claim that failed, nobody gives the audio back
  }
}

/** Keeps the audio from counting as idle. Returns what ends that. */
export function holdMobileAudio(): () => void {
  let isHeld = true;
  holds += 1;
  return () => {
    if (!isHeld) return;
    isHeld = false;
    holds -= 1;
    checkIdle();
  };
}

function checkIdle() {
  queueIdleCheck(async () => {
    if (!platformAudioBusy() && holds === 0) await idleCleanup?.();
  }).catch(() => {});
}

interface Player {
  release(): void;
}

/** Held weakly: the table keeps no player alive. */
const playerHolds = new WeakMap<Player, () => void>();

/** Counts as a use of the audio until it is released. */
export function ownAudioPlayer<Owned extends Player>(player: Owned): Owned {
  playerHolds.set(player, holdMobileAudio());
  return player;
}

export function releaseOwnedAudioPlayer(player: Player): void {
  try {
    player.release();
  } finally {
    playerHolds.get(player)?.();
    playerHolds.delete(player);
  }
}
