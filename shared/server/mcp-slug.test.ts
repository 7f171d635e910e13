/*
 * Checks how names are cleaned, cut to 64 characters, or replaced by a time.
 */
import { expect, test } from "vitest";
import { deriveMcpSlug } from "./mcp-slug.ts";

test.each([
  [" My Server!! ", /^my-server$/],
  ["_-a_ ", /^a_$/],
  [`${"a".repeat(63)} b`, /^a{63}-$/],
  ["天気", /^mcp-\d{13}$/],
])("%j has the slug %s", (name, slug) => {
  expect(deriveMcpSlug(name)).toMatch(slug);
});
