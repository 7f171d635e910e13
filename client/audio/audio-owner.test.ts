/*
 * Checks how claims, holds, stoppers and owned players share the one platform audio. The state
 * lives in the module and carries over from test to test, so each test gives back what it claims
 * and takes out the stopper it adds.
 */
import { expect, test } from "vitest";
import {
  claimPlatformAudio,
  holdMobileAudio,
  ownAudioPlayer,
  platformAudioBusy,
  registerAudioIdleCleanup,
  registerAudioStopper,
  releaseOwnedAudioPlayer,
} from "./audio-owner.ts";

/**
 * The idle check runs in a queue that nobody awaits, so a test lets a timer turn pass before it
 * counts clean-ups.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test("one after another has the audio for itself", async ({ onTestFinished }) => {
  const steps: string[] = [];
  const log = (step: string) => () => void steps.push(step);
  onTestFinished(registerAudioStopper(log("silence")));
  const claims = [
    claimPlatformAudio({ cancel: log("end a") }),
    claimPlatformAudio({ cancel: log("end b") }),
  ];
  expect(platformAudioBusy()).toBe(true);
  const [releaseA, releaseB] = await Promise.all(claims);
  // The first claim finds no owner and just runs the stopper; the second ends a, then runs the
  // stopper again.
  expect(steps).toEqual(["silence", "end a", "silence"]);
  // By now b is the owner, so the release of a changes nothing.
  releaseA!();
  expect(platformAudioBusy()).toBe(true);
  releaseB!();
  expect(platformAudioBusy()).toBe(false);
});

test("a sound that won't stop fails one claim only", async () => {
  const forget = registerAudioStopper(() => Promise.reject(new Error("stuck")));
  await expect(claimPlatformAudio({ cancel() {} })).rejects.toThrow("stuck");
  forget();
  const release = await claimPlatformAudio({ cancel() {} });
  release();
});

test("the clean-up waits for the last use", async () => {
  let cleanups = 0;
  registerAudioIdleCleanup(() => void (cleanups += 1));
  const player = ownAudioPlayer({
    release() {
      throw new Error("gone already");
    },
  });
  const endHold = holdMobileAudio();
  const release = await claimPlatformAudio({ cancel() {} });
  endHold();
  // Ending a hold twice counts once. Otherwise the player's hold would be cancelled too, and the
  // clean-up would come early.
  endHold();
  release();
  await settled();
  expect(cleanups).toBe(0);
  // The player's own release throws, yet its hold is let go.
  expect(() => releaseOwnedAudioPlayer(player)).toThrow("gone already");
  await settled();
  expect(cleanups).toBe(1);
});
