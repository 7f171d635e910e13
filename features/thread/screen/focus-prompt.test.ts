/*
 * Checks when the request that prompts a bot is sent, and what keeps it from being sent. Fake
 * timers stand for the wait and `sent` collects the requests. The module under test keeps its
 * state between tests, so each one takes a new bot id.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests, json, type SentRequest } from "#tests/network.ts";
import {
  allowFocusPrompt,
  cancelFocusPrompt,
  FOCUS_PROMPT_DELAY_MS,
  focusPromptThreadActive,
  scheduleFocusPrompt,
} from "./focus-prompt.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

let sent: SentRequest[];
let count = 0;
let bot: string;

beforeEach(() => {
  vi.useFakeTimers();
  sent = answerRequests(() => json({ ok: true }));
  bot = `bot-${(count += 1)}`; // what is suppressed stays so for the app's life
  // Also takes the place of the previous test's bot, which would otherwise still be the allowed
  // one and make `scheduleFocusPrompt` return early.
  allowFocusPrompt(bot);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Waits the full delay from now and gives the bodies of all requests so far, so a second request
 * would show up too.
 */
const asked = async () => {
  await vi.advanceTimersByTimeAsync(FOCUS_PROMPT_DELAY_MS);
  return sent.map(({ body }) => body);
};

test("a new bot asks once, after a while", async () => {
  scheduleFocusPrompt(bot, false);
  // Opening the bot's own chat must leave its prompt waiting.
  focusPromptThreadActive(bot);
  await vi.advanceTimersByTimeAsync(FOCUS_PROMPT_DELAY_MS - 1);
  expect(sent).toEqual([]);
  expect(await asked()).toEqual([{ json: { botId: bot } }]);
});

test("the first bot asks at once", async () => {
  scheduleFocusPrompt(bot, true);
  await vi.advanceTimersByTimeAsync(1);
  expect(sent).toHaveLength(1);
});

// The first two cases suppress the bot; the third names none and just drops what waits.
test.each([
  ["a message was sent to it", () => cancelFocusPrompt(bot)],
  ["another bot's chat was opened", () => focusPromptThreadActive("other")],
  ["a group was opened", () => cancelFocusPrompt()],
])("a bot doesn't ask once %s", async (_, happen) => {
  scheduleFocusPrompt(bot, false);
  happen();
  expect(await asked()).toEqual([]);
});

test("what was sent to another bot changes nothing", async () => {
  scheduleFocusPrompt(bot, false);
  cancelFocusPrompt("other");
  expect(await asked()).toHaveLength(1);
});
