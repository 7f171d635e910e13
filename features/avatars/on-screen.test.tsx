/*
 * Checks when `useAvatarOnScreen` changes its answer and how often that draws an avatar again. A
 * probe records its answer at each draw, so the expected arrays fix the number of draws as well as
 * the values.
 */
import { act, render } from "@testing-library/react";
import { expect, test } from "vitest";
import { stack, useNavigation } from "#tests/router.ts";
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
  // A new viewport is empty, so "a" starts hidden. This update leaves it hidden, and no second
  // entry appears.
  act(() => viewport.update(["b"]));
  expect(drawings).toEqual([false]);
  act(() => viewport.update(["a", "b"]));
  act(() => viewport.update(["a"]));
  expect(drawings).toEqual([false, true]);
});

function Screen({ isFocused }: { isFocused?: boolean }) {
  return (
    <AvatarScreenFocus navigation={useNavigation()} {...(isFocused !== undefined && { isFocused })}>
      <Probe />
    </AvatarScreenFocus>
  );
}

test("avatars on a covered screen are not on screen", () => {
  drawings = [];
  render(<Screen />);
  stack.blur();
  stack.focus();
  expect(drawings).toEqual([true, false, true]);
});

test("what the router knows while it draws counts before what it tells later", () => {
  drawings = [];
  // Without the prop the first answer would be true, the state's initial value.
  const { rerender } = render(<Screen isFocused={false} />);
  rerender(<Screen isFocused />);
  expect(drawings).toEqual([false, true]);
});
