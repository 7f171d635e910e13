import { expect, test } from "vitest";
import { spokenDecision } from "./spoken-decision.ts";

// "not now" isn't a "no", which must end at a word boundary. The last row has nine words, above
// the limit of six.
test.each([
  ["Sure, go ahead", "yes"],
  ["Don't", "no"],
  ["not now", undefined],
  ["no I don't think we should do that now", undefined],
])("%j decides %j", (heard, decision) => expect(spokenDecision(heard)).toBe(decision));
