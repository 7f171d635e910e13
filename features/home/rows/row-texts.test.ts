/*
 * Checks the pure text functions behind the rows, without rendering anything. Most of the cases
 * sit right at a limit: the longest tag, midnight, the seventh day, the last millisecond of a
 * unit. The dates hang on one fixed moment, so the results don't depend on the day of the run.
 */
import { expect, test } from "vitest";
import { activityStatusLabel, formatActivityRelativeTime } from "#ui/texts/activity-labels.ts";
import { activityPreview } from "./activity-texts.ts";
import { botTag, filterBots, formatThreadTime, previewSnippet } from "./row-texts.ts";

test("a preview is the first plain words", () => {
  // Comes to 53 words once the markup and the link's address are gone, enough to reach both the
  // given limit of 4 and the default of 12.
  const text = `  # Plan\n\n**One** [two](https://x.example) ${"word ".repeat(50)}`;
  expect(previewSnippet(text, 4)).toBe("Plan One two word");
  expect(previewSnippet(text).split(" ")).toHaveLength(12);
  expect(previewSnippet(" \n")).toBe("");
});

// A title of 22 characters is the longest that passes. "ADA " is dropped because case and outer
// spaces don't count when it is compared with the name.
test.each([
  [" Chef ", "Ada", "Chef"],
  ["ADA ", "Ada", ""],
  ["x".repeat(22), "Ada", "x".repeat(22)],
  ["x".repeat(23), "Ada", ""],
  [undefined, "Ada", ""],
])("the title %j beside %j gives the tag %j", (title, name, tag) => {
  expect(botTag(title, name)).toBe(tag);
});

const now = new Date(2026, 2, 31, 0, 5); // just after midnight; the clocks changed two days before

// Calendar days count, not hours: 23:59 is only six minutes back and yet "Monday". A date ahead
// gives the time of day. Where the clocks went forward on the 29th, the midnights of the 24th and
// the 31st lie 167 hours apart, or 6.96 days, and only rounding makes that the 7 that calls for a
// date.
test.each([
  [new Date(2026, 2, 31, 0, 3), "00:03"],
  [new Date(2026, 3, 2, 9, 30), "09:30"],
  [new Date(2026, 2, 30, 23, 59), "Monday"],
  [new Date(2026, 2, 25, 0, 0), "Wednesday"],
  [new Date(2026, 2, 24, 23, 59), "Mar 24"],
  ["soon", ""],
])("a chat of %s shows %j", (date, text) => {
  expect(formatThreadTime(date, now)).toBe(text);
});

test("a search looks at name, title and preview, and keeps the list when it is empty", () => {
  const bots = [
    { name: "Ada", title: "Chef", preview: "" },
    { name: "Max", preview: "Soup is ready" },
  ];
  // The very same array is expected, not an equal copy.
  expect(filterBots(bots, " ")).toBe(bots);
  expect(filterBots(bots, "CHEF ")).toEqual([bots[0]]);
  expect(filterBots(bots, "soup")).toEqual([bots[1]]);
});

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;

// Pairs one millisecond apart show where each unit begins. The negative age is a time in the
// future, and an invalid one gives no text.
test.each([
  [-hour, "just now"],
  [minute - 1, "just now"],
  [minute, "1m ago"],
  [hour - 1, "59m ago"],
  [hour, "1h ago"],
  [day - 1, "23h ago"],
  [7 * day - 1, "6d ago"],
  [7 * day, "Mar 24"],
  [Number.NaN, ""],
])("%i ms ago reads %j", (age, text) => {
  expect(formatActivityRelativeTime(now.getTime() - age, now.getTime())).toBe(text);
});

/**
 * Fixes the trigger, so that the cases differ only in the message of the other bot.
 */
const preview = (agentMessage: Parameters<typeof activityPreview>[0]["agentMessage"]) =>
  activityPreview({ trigger: "bot_message", promptSnippet: "Prompt", agentMessage });

test("a run tells who asked for it", () => {
  // The spaces around the name must not show up in the text. The last case below reuses this
  // message with a user's trigger, where the prompt wins although a message is there.
  const message = { kind: "request", fromBotName: " Max ", text: "Numbers?" } as const;
  expect([
    preview(null),
    preview({ kind: "unknown" }),
    preview(message),
    preview({ ...message, text: "" }),
    preview({ ...message, kind: "update", fromBotName: " " }),
    activityPreview({ trigger: "user", promptSnippet: "Prompt", agentMessage: message }),
  ]).toEqual([
    "Prompt",
    "Message from another agent",
    "Max asked: Numbers?",
    "Max asked",
    "Update from Another agent: Numbers?",
    "Prompt",
  ]);
  expect(["waiting_input", "paused"].map((status) => activityStatusLabel(status))).toEqual([
    "Needs input",
    "paused",
  ]);
});
