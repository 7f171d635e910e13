/*
 * Renders the split frame with a one-button inbox and a screen that tells whether the inbox is
 * beside it. The router is replaced by the shared `place` object: the frame reads its path and
 * params from there, and going home writes the path back. A changed path shows only after the next
 * render, so tests rerender by hand.
 */
import { act, render, screen } from "@testing-library/react";
import { use } from "react";
import { Pressable, Text } from "react-native";
import { beforeEach, expect, test, vi } from "vitest";
import { selectSpace } from "#client/session/space.ts";
import { InboxBesideContext } from "../frame/side-insets.ts";
import { SplitFrame } from "./split-frame.tsx";
import { setInboxHidden } from "./split-view.ts";

/** Where the app is. */
const place = vi.hoisted(() => ({ path: "/", params: {} }));
// This mock is moved above the imports, so `place` has to come from `vi.hoisted` to exist by then.
vi.mock("expo-router", () => ({
  usePathname: () => place.path,
  useRootNavigationState: () => ({ index: 0, routes: [{ params: place.params }] }),
  router: { dismissTo: (path: string) => (place.path = path) },
}));

function Screen() {
  return <Text>{use(InboxBesideContext) ? "beside the inbox" : "alone"}</Text>;
}

const frame = () => (
  <SplitFrame
    inbox={(onSelectSpace) => (
      <Pressable role="button" onPress={() => onSelectSpace("b")}>
        <Text>Space b</Text>
      </Pressable>
    )}
  >
    <Screen />
  </SplitFrame>
);

async function open(path: string, params: object = {}, width = 1000) {
  Object.assign(place, { path, params });
  // Set before the resize event, which makes the window size be read again. Without `writable`, a
  // second call with another width would throw.
  Object.defineProperty(document.documentElement, "clientWidth", { value: width, writable: true });
  await act(async () => window.dispatchEvent(new Event("resize")));
  return render(frame());
}

// The hidden flag and the selected space live outside the component and would leak from one test
// into the next.
beforeEach(async () => {
  setInboxHidden(false);
  await selectSpace("a");
});

test.each([
  ["/thread", 1000, true],
  ["/thread", 599, false],
  ["/sign-in", 1000, false],
  ["/computer", 1000, false],
])("%s in a window %i wide has the inbox beside it: %s", async (path, width, isBeside) => {
  await open(path, {}, width);
  expect(screen.queryByText("Space b") !== null).toBe(isBeside);
  expect(screen.getByText(isBeside ? "beside the inbox" : "alone")).toBeDefined();
});

test("a hidden inbox comes back at home and stays", async () => {
  setInboxHidden(true);
  const { rerender } = await open("/thread");
  expect(screen.queryByText("Space b")).toBeNull();
  place.path = "/";
  rerender(frame());
  expect(screen.getByText("Space b")).toBeDefined();
  place.path = "/routines";
  rerender(frame());
  // The path no longer forces the inbox here: it shows because the visit home cleared the hidden
  // flag.
  expect(screen.getByText("Space b")).toBeDefined();
});

// Without a `spaceId` the chat belongs to "a", selected when it opened, so picking "b" closes it.
// A chat whose route names "b" already matches.
test.each([
  ["a chat of the selected space closes", {}, "/"],
  ["a chat that was opened for this space stays", { spaceId: "b" }, "/thread"],
])("when another space is picked, %s", async (_, params, path) => {
  await open("/thread", params);
  act(() => screen.getByText("Space b").click());
  expect(place.path).toBe(path);
});
