import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import {
  beginMobileAvatarFeed,
  mobileLogoAvatarActivity,
  rememberMobileAvatarSnapshot,
} from "#client/thread/activity-feed.ts";
import { stack, useNavigation } from "#tests/router.ts";
import { setAppearancePreference } from "#ui/theme/appearance.ts";
import { BotAvatar, type BotAvatarProps } from "./bot-avatar.tsx";
import { AvatarScreenFocus } from "./on-screen.tsx";

const mascot = { color: "#3B82F6", avatarSet: "tovela" };
const looks: Record<string, string> = {
  "0 0 100 100": "mascot",
  "0 0 200 200": "library shape",
  "-15 -15 259 259": "shipped shape",
  "-60 -60 120 120": "blob",
};

test.each([
  ["tovela", "#3B82F6", "mascot"],
  ["tovela", '"><script>', "mascot"],
  ["tovela", "#3B82F6::shape_3", "shipped shape"],
  ["tovela", "data:image/png;base64,AA", "photo"],
  ["library", "#3B82F6", "library shape"],
  ["library", "data:image/png;base64,AA", "photo"],
  ["organic", "::shape_11", "shipped shape"],
  ["from a newer server", "#3B82F6", "blob"],
  [undefined, "", "blob"],
])("the set %s draws %j as a %s", (avatarSet, color, look) => {
  const { container } = render(<BotAvatar color={color} avatarSet={avatarSet} />);
  const viewBox = container.querySelector("svg")?.getAttribute("viewBox");
  expect(viewBox ? looks[viewBox] : container.querySelector("img") && "photo").toBe(look);
});

test.each([
  ["teal", "teal", "#101014"],
  ["no color", "#3B82F6", "#101014"],
  ["url(https://example.com/a)::shape_1", "#3B82F6", "#141414"],
  ["#000", "#000", "#FFFFFF"],
  ["#333366", "#333366", "#FFFFFF"],
])("the value %j has a body in %s and eyes in %s", (color, body, eyes) => {
  const { container } = render(<BotAvatar color={color} identity="abc" />);
  const fills = [...container.querySelectorAll("path")].map((path) => path.getAttribute("fill"));
  expect(fills).toEqual([body, eyes]);
});

test.each<[BotAvatarProps, string[]]>([
  [{ color: "#3B82F6" }, []],
  [{ color: "#3B82F6", status: "running" }, ["Working"]],
  [{ color: "#3B82F6", status: "completed" }, []],
  [{ color: "#3B82F6", status: "running", composing: true }, []],
  [{ color: "#3B82F6", status: "running", motion: "running" }, []],
  [{ color: "#3B82F6", status: "running", muted: true }, ["Working", "Notifications silenced"]],
  [{ ...mascot, status: "running", composing: true }, []],
  [{ ...mascot, status: "running", composing: true, activity: "reading" }, ["Working"]],
])("%j says %j", (props, labels) => {
  render(<BotAvatar {...props} />);
  const signs = screen.queryAllByRole("img").map((sign) => sign.getAttribute("aria-label"));
  expect(signs).toEqual(labels);
});

test("a shape stands in for a photo that can't be drawn, until there is another one", () => {
  const { container, rerender } = render(<BotAvatar color="data:image/png;base64,AA" />);
  const photo = container.querySelector("img")!;
  expect(photo.alt).toBe("");
  fireEvent.error(photo);
  expect(container.querySelector("img")).toBeNull();
  expect(container.querySelectorAll("path").length).toBeGreaterThan(1);
  rerender(<BotAvatar color="data:image/png;base64,BB" />);
  expect(container.querySelector("img")).not.toBeNull();
});

test("a black bot has an edge on the dark page only where it needs one", async () => {
  await setAppearancePreference("dark");
  const { container, rerender } = render(<BotAvatar color="#1C1C1E::shape_0" />);
  expect(container.querySelector("path")!.hasAttribute("stroke")).toBe(true);
  rerender(<BotAvatar color="#3B82F6::shape_0" />);
  expect(container.querySelector("path")!.hasAttribute("stroke")).toBe(false);
  rerender(<BotAvatar color="#1C1C1E" avatarSet="tovela" />);
  expect(container.querySelector("img")!.src).toContain("stroke");
  rerender(<BotAvatar {...mascot} />);
  expect(container.querySelector("img")!.src).not.toContain("stroke");
});

const Screen = () => (
  <AvatarScreenFocus navigation={useNavigation()}>
    <BotAvatar {...mascot} identity="ada" />
  </AvatarScreenFocus>
);

test("a mascot behind another screen takes up what its bot does when it is seen again", () => {
  const { container } = render(<Screen />);
  stack.blur();
  const idle = container.innerHTML;
  act(() => letWrite("ada"));
  expect(container.innerHTML).toBe(idle);
  stack.focus();
  expect(container.innerHTML).not.toBe(idle);
});

function letWrite(botId: string) {
  const thread = { threadId: "thread", botId };
  const run = { id: "run", botId, status: "running" } as const;
  rememberMobileAvatarSnapshot({ ...thread, cursor: 1, run });
  const { source } = beginMobileAvatarFeed({ botId }, 1);
  const payload = { delta: "Hello", streaming: true };
  const piece = { ...thread, type: "thread.progress", seq: 2, runId: run.id, payload } as const;
  mobileLogoAvatarActivity.apply(source, piece);
}
