import { act, render } from "@testing-library/react";
import { expect, test } from "vitest";
import {
  AvatarRow,
  AvatarScreenFocus,
  AvatarViewportScope,
  createAvatarViewport,
  type FocusSource,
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

test("avatars on a covered screen are not on screen", () => {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const navigation: FocusSource = {
    isFocused: () => isFocused,
    addListener(_event, listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
  const moveTo = (focused: boolean) =>
    act(() => {
      isFocused = focused;
      for (const listener of listeners) listener();
    });
  drawings = [];
  const { unmount } = render(
    <AvatarScreenFocus navigation={navigation}>
      <Probe />
    </AvatarScreenFocus>,
  );
  moveTo(false);
  moveTo(true);
  expect(drawings).toEqual([true, false, true]);
  unmount();
  expect(listeners.size).toBe(0);
});
