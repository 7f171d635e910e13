import { render } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { Chevron, NativeSymbol } from "./symbol.tsx";

afterEach(() => document.documentElement.removeAttribute("dir"));

test.each([
  ["ltr", "chevron-forward"],
  ["rtl", "chevron-back"],
] as const)("in a layout from %s a row points on with %s", (direction, glyph) => {
  document.documentElement.dir = direction;
  const { container } = render(<Chevron />);
  const expected = render(<NativeSymbol android={glyph} />);
  expect(container.textContent).toBe(expected.container.textContent);
});
