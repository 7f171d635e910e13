/*
 * Gathers the sound files into the tables from which players are made. The keys of `cueSounds` are
 * also the type of the cues that `playCallCue` accepts, so a new key there is a new cue.
 */
import callPrelude from "#assets/sounds/call-prelude.wav";
import hollow1 from "#assets/sounds/wait-hollow-01.wav";
import hollow2 from "#assets/sounds/wait-hollow-02.wav";
import hollow3 from "#assets/sounds/wait-hollow-03.wav";
import hollow4 from "#assets/sounds/wait-hollow-04.wav";
import hollow5 from "#assets/sounds/wait-hollow-05.wav";
import hollow6 from "#assets/sounds/wait-hollow-06.wav";
import hollow7 from "#assets/sounds/wait-hollow-07.wav";
import hollow8 from "#assets/sounds/wait-hollow-08.wav";
import hollow9 from "#assets/sounds/wait-hollow-09.wav";
import hollow10 from "#assets/sounds/wait-hollow-10.wav";
import wood1 from "#assets/sounds/wait-wood-01.wav";
import wood2 from "#assets/sounds/wait-wood-02.wav";
import wood3 from "#assets/sounds/wait-wood-03.wav";
import wood4 from "#assets/sounds/wait-wood-04.wav";
import wood5 from "#assets/sounds/wait-wood-05.wav";
import wood6 from "#assets/sounds/wait-wood-06.wav";
import wood7 from "#assets/sounds/wait-wood-07.wav";
import wood8 from "#assets/sounds/wait-wood-08.wav";
import wood9 from "#assets/sounds/wait-wood-09.wav";
import wood10 from "#assets/sounds/wait-wood-10.wav";
import end from "#assets/sounds/warm-end.wav";
import start from "#assets/sounds/warm-start.wav";

/** Only names: a file is fetched when a player is made for it. */
export const cueSounds = { start, end };

/**
 * Kept apart from `cueSounds`, so it is no cue.
 */
export const preludeSound = callPrelude;

/**
 * The order counts: pattern 1 is at index 0, pattern 10 at index 9. Each list needs
 * `WAIT_PATTERNS` entries, as a missing one gives a player without a source.
 */
export const waitSounds = {
  wood: [wood1, wood2, wood3, wood4, wood5, wood6, wood7, wood8, wood9, wood10],
  hollow: [
    hollow1,
    hollow2,
    hollow3,
    hollow4,
    hollow5,
    hollow6,
    hollow7,
    hollow8,
    hollow9,
    hollow10,
  ],
};
