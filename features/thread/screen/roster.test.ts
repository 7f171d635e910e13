/*
 * Checks that the roster keeps the newest answer when answers overtake each other, and keeps its
 * array when nothing it compares has changed.
 */
import { afterEach, expect, test, vi } from "vitest";
import { answerRequests, json } from "#tests/network.ts";
import { createRoster, type RosterBot } from "./roster.ts";

afterEach(() => vi.unstubAllGlobals());

const bot = (name: string, preview = ""): RosterBot & { preview: string } => ({
  id: "a",
  name,
  color: "#FF0000",
  notifyOnFinish: true,
  status: "idle",
  threadId: "t",
  preview,
});

test("a late answer doesn't undo a newer one, and one without news changes nothing", async () => {
  // Holds each request open, so the test decides the order of the answers.
  const answers: ((response: Response) => void)[] = [];
  answerRequests(() => new Promise((resolve) => answers.push(resolve)));
  const shown: RosterBot[][] = [];
  const roster = createRoster((bots) => shown.push(bots));
  const load = () => roster.load(() => true);
  const [first, second] = [load(), load()];
  await vi.waitUntil(() => answers.length === 2);
  answers[1]!(json([bot("New")]));
  await second;
  // Request 1 is older than the applied request 2, so `load` drops this answer without showing it.
  answers[0]!(json([bot("Old")]));
  await first;
  const third = load();
  await vi.waitUntil(() => answers.length === 3);
  answers[2]!(json([bot("New", "another preview")]));
  await third;
  expect(shown.map(([one]) => one?.name)).toEqual(["New", "New"]);
  // The preview isn't among the compared fields, so the third answer shows the very same array
  // again.
  expect(shown[1]).toBe(shown[0]);
});
