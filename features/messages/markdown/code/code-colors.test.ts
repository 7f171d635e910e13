/*
 * Checks that each kind of token that the highlighter's names lead to has enough contrast in both
 * appearances, on both grounds where code is drawn.
 */
import { expect, test } from "vitest";
import { channelsOf, contrastRatio, hexOf } from "#shared/avatars/contrast.ts";
import { tokensForAppearance } from "#ui/theme/tokens.ts";
import { codeColor, tokenKinds } from "./code-colors.ts";

/** What a translucent fill makes of the ground below it. */
function filled(ground: string, fill: string) {
  // The last two digits of "#RRGGBBAA" are the opacity: "80" is 128 of 255, about half.
  const alpha = Number.parseInt(fill.slice(7), 16) / 255;
  const below = channelsOf(ground);
  return hexOf(channelsOf(fill).map((on, at) => on * alpha + (below[at] ?? 0) * (1 - alpha)));
}

test.each(["dark", "light"] as const)("code can be read on a %s bubble or card", (appearance) => {
  const { secondary, muted, card } = tokensForAppearance(appearance);
  const grounds = [muted, card].map((ground) => filled(ground, secondary));
  // Collects the failing kinds, so that a failure names them.
  const faint = [...new Set(Object.values(tokenKinds))].filter((kind) =>
    grounds.some((ground) => contrastRatio(codeColor(kind, appearance), ground) < 4.5),
  );
  expect(faint).toEqual([]);
});
