/*
 * Checks which sentences count as a request to move to another bot, which bot they pick, and that
 * ambiguous or longer requests pick none.
 */
import { expect, test } from "vitest";
import { findSwitchTarget } from "./switch-target.ts";

const named = (...names: string[]) => names.map((name) => ({ id: name, name }));
const bots = named("Research Bot", "Ada Lee", "Bob", "The Dude", "Zoë");

test.each([
  ["could you switch me to the research bot please", "Research Bot"],
  ["Take me to ada", "Ada Lee"],
  ["hey, please transfer us over to BOB!", "Bob"],
  ["put me through to the dude", "The Dude"],
  ["connect me with Zoë.", "Zoë"],
  ["switch to dark mode", undefined],
  ["I want to switch to Bob", undefined],
  ["switch to Bob and ask him", undefined],
])("%j asks for %j", (text, name) => {
  expect(findSwitchTarget(text, bots)?.name).toBe(name);
});

test("two bots of one name are no answer", () => {
  // Case and punctuation are dropped, so both names become "bob". In the next line "ada" begins
  // two names, which is just as undecided.
  expect(findSwitchTarget("switch to Bob", named("Bob", "bob!"))).toBeUndefined();
  expect(findSwitchTarget("switch to Ada", named("Ada Lee", "Ada Fox"))).toBeUndefined();
});
