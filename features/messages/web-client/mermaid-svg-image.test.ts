/*
 * Feeds the converter a diagram with a fractional view box and one without width, checking size,
 * alternative text and rewritten source.
 */
import { expect, test } from "vitest";
import { mermaidSvgImage } from "./mermaid-svg-image.ts";

test("a rendered diagram becomes an image of its view box's size", () => {
  const inside = "<title> A &amp;lt; B </title></svg>";
  const image = mermaidSvgImage(
    `<svg width="100%" style="max-width: 9px;" viewBox="0,0 20.5 10">${inside}`,
  );
  // Entities are decoded once, so &amp;lt; ends as &lt;; 20.5 rounds up to 21.
  expect(image).toMatchObject({ width: 21, height: 10, alt: "A &lt; B" });
  expect(decodeURIComponent(image?.src ?? "")).toBe(
    `data:image/svg+xml;charset=utf-8,<svg width="20.5" height="10" style="" viewBox="0,0 20.5 10">${inside}`,
  );
  expect(mermaidSvgImage('<svg viewBox="0 0 0 10"></svg>')).toBeUndefined();
});
