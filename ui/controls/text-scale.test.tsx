import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { MAX_FONT_SCALE } from "../theme/tokens.ts";
import { capTextScaling, stacksAtTextScale } from "./text-scale.tsx";

test("every text is capped once, unless it sets a cap of its own", () => {
  const scales: (number | undefined)[] = [];
  const Original = ({ maxFontSizeMultiplier }: { maxFontSizeMultiplier?: number | undefined }) => {
    scales.push(maxFontSizeMultiplier);
    return null;
  };
  const State = {};
  const module = { Text: Original, TextInput: Object.assign(Original.bind(null), { State }) };
  capTextScaling(module);
  const { Text, TextInput } = module;
  capTextScaling(module);
  expect(module.Text).toBe(Text);
  expect(TextInput.State).toBe(State);
  expect(TextInput({})).toMatchObject({ props: { disableFullscreenUI: true } });

  render(
    <>
      <Text />
      <TextInput />
      <Text maxFontSizeMultiplier={1} />
    </>,
  );
  expect(scales).toEqual([MAX_FONT_SCALE, MAX_FONT_SCALE, 1]);
});

test("rows stack from 1.35 on", () => {
  expect([1.34, 1.35].map(stacksAtTextScale)).toEqual([false, true]);
});
