import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { setAppearancePreference } from "#ui/theme/appearance.ts";
import { BotAvatar, type BotAvatarProps } from "./bot-avatar.tsx";

test.each<[BotAvatarProps, string[]]>([
  [{ color: "#3B82F6" }, []],
  [{ color: "#3B82F6", status: "running" }, ["Working"]],
  [{ color: "#3B82F6", status: "completed" }, []],
  [{ color: "#3B82F6", status: "running", composing: true }, []],
  [{ color: "#3B82F6", status: "running", motion: "running" }, []],
  [{ color: "#3B82F6", status: "running", muted: true }, ["Working", "Notifications silenced"]],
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
});
