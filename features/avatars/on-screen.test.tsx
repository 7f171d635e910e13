import { act, render } from "@testing-library/react";
import { expect, test } from "vitest";
import {
  AvatarRow,
  AvatarScreenFocus,
  AvatarViewportScope,
  createAvatarViewport,
  useAvatarOnScreen,
} from "./on-screen.tsx";

let drawings: boolean[] = [];

function Probe() {
  drawings.push(useAvatarOnScreen());
  return null;
}

test("only the avatars of visible rows are on screen, and only those that change draw again", () => {
  const viewport = createAvatarViewport();
  drawings = [];
  render(
    <AvatarViewportScope viewport={viewport}>
      <AvatarRow id="a">
        <Probe />
      </AvatarRow>
    </AvatarViewportScope>,
  );
  act(() => viewport.update(["b"]));
  expect(drawings).toEqual([false]);
  act(() => viewport.update(["a", "b"]));
  act(() => viewport.update(["a"]));
  expect(drawings).toEqual([false, true]);
});

const screen = (isFocused: boolean) => (
  <AvatarScreenFocus isFocused={isFocused}>
    <Probe />
  </AvatarScreenFocus>
);

test("avatars on a covered screen are not on screen", () => {
  drawings = [];
  const { rerender } = render(screen(true));
  rerender(screen(false));
  rerender(screen(true));
  expect(drawings).toEqual([true, false, true]);
});
