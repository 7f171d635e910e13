/*
 * Checks that the menu opens at the same spot of the window in both writing directions.
 */
import { act, render, screen } from "@testing-library/react";
import { View } from "react-native";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { afterEach, expect, test } from "vitest";
import { MessageMenuHost } from "./message-menu-host.tsx";
import { closeMessageMenu, presentMessageMenu } from "./message-menu.ts";

// The open menu lives in a module-level store and would outlast its test.
afterEach(() => {
  closeMessageMenu();
  document.documentElement.removeAttribute("dir");
});

// From 648, a width of 340 ends at 988, which is 12 short of the window's 1000. Right to left, the
// same edge is given as `right`.
test.each([
  ["ltr", "left: 648px"],
  ["rtl", "right: 12px"],
])("in a layout from %s the menu opens where was pressed", (direction, place) => {
  document.documentElement.dir = direction;
  // The test DOM has no layout, so the width is set by hand, and the resize event makes it be
  // read.
  Object.defineProperty(document.documentElement, "clientWidth", { value: 1000, writable: true });
  act(() => void window.dispatchEvent(new Event("resize")));
  render(
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      <View {...{ dir: direction }}>
        <MessageMenuHost />
      </View>
    </SafeAreaInsetsContext>,
  );
  act(() => presentMessageMenu({ anchor: { x: 900, y: 100 }, reactions: [], groups: [] }));
  expect(screen.getByRole("menu").getAttribute("style")).toContain(place);
});
