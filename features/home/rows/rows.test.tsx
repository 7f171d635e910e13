/*
 * Renders rows, group avatars and the error state of the home screen, and looks at them as a user
 * would: by role, spoken name and visible text. One bot serves as the model for the rows, and
 * tests change only the fields they need. Its update time and the day passed to the rows are the
 * same local date, so the rows show a time of day.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { SpaceBot } from "#contract/bots/spaces.ts";
import { HomeErrorState } from "../screen/home-error-state.tsx";
import { BotRow } from "./bot-row.tsx";
import { GroupAvatar } from "./group-avatar.tsx";
import { CompactRowsContext, SelectedChatContext } from "./row-contexts.ts";

const day = new Date(2026, 2, 31).getTime();
/**
 * Silenced, unread and running at once, so that each optional part of the spoken label appears.
 */
const ada: SpaceBot = {
  id: "ada",
  spaceId: "s",
  name: "Ada",
  title: "Chef",
  color: "",
  sectionId: null,
  notifyOnFinish: false,
  pinned: false,
  unread: true,
  parentBotId: null,
  runErrorId: null,
  preview: "**Soup** is ready",
  status: "running",
  updatedAt: new Date(2026, 2, 31, 9, 5).toISOString(),
};

test("a row says everything that it shows, and opens its chat", () => {
  const onPress = vi.fn<(bot: SpaceBot) => void>();
  render(<BotRow bot={ada} day={day} onPress={onPress} />);
  const spoken = "Ada, Chef, Working…, notifications silenced, unread, 09:05, Soup is ready";
  fireEvent.click(screen.getByRole("button", { name: spoken }));
  // The handler gets the bot, not the press event.
  expect(onPress.mock.calls).toEqual([[ada]]);
});

test("a narrow pane leaves out the tag, and the open chat is marked", () => {
  // The blank preview brings out both fallbacks: the bot without a title shows "No messages yet",
  // the other one its title.
  const quiet = { ...ada, notifyOnFinish: true, unread: false, status: "completed", preview: " " };
  render(
    <CompactRowsContext value>
      <SelectedChatContext value="ada">
        <BotRow bot={{ ...quiet, title: "" }} day={day} onPress={() => {}} />
        <BotRow bot={{ ...quiet, id: "max", name: "Max" }} day={day} onPress={() => {}} />
      </SelectedChatContext>
    </CompactRowsContext>,
  );
  const open = screen.getByRole("button", { name: "Ada, 09:05, No messages yet" });
  // "Chef" is spoken twice, first as the tag and then as the preview. The narrow pane drops the
  // tag only from what is drawn, which the count of visible texts below confirms.
  const other = screen.getByRole("button", { name: "Max, Chef, 09:05, Chef" });
  expect([open, other].map((row) => row.getAttribute("aria-current"))).toEqual(["true", null]);
  expect(screen.getAllByText("Chef")).toHaveLength(1); // the preview
});

// Each case gives the number of members, the whole visible text and the number of avatars drawn.
// Three is the last count without a number, four the first with one.
test.each([
  [0, "👥", 0],
  [3, "", 3],
  [4, "+2", 2],
  [10, "+8", 2],
])("a group of %i shows %j", (count, text, avatars) => {
  const members = Array.from({ length: count }, (_, index) => ({
    botId: `b${index}`,
    name: "",
    color: "#3B82F6",
  }));
  const { container } = render(<GroupAvatar members={members} />);
  expect(container.textContent).toBe(text);
  // Counts avatars by their SVG elements, so it relies on each of them drawing exactly one.
  expect(container.querySelectorAll("svg")).toHaveLength(avatars);
});

// The third value is the label of the only button, or undefined where there is none. In the fourth
// case the title and the message run together, because textContent puts nothing between elements.
test.each([
  ["offline", "Could not reach the server", "Try again"],
  ["session", "Your session expired", "Sign in"],
  ["server", "The server had a problem", undefined],
  ["other", "Could not load chatsToo many chats", "Try again"],
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- no kind of this version
  ["unheard of" as "other", "Could not load chats", "Try again"],
] as const)("the failure %j leaves a way out", (kind, text, action) => {
  const way = { onRetry: vi.fn<() => void>(), onSignIn: vi.fn<() => void>() };
  const props = { kind, message: "Too many chats", ...way };
  const { rerender } = render(<HomeErrorState {...props} loading={false} />);
  // The label has to follow the text directly. For the unknown kind this also shows that the
  // message isn't displayed in between.
  expect(screen.getByRole("alert").textContent).toContain(text + (action ?? ""));
  // Pressing whatever buttons there are and then counting both callbacks proves that the expected
  // action is there and that the other one isn't.
  for (const button of screen.queryAllByRole("button")) fireEvent.click(button);
  expect(way.onRetry).toHaveBeenCalledTimes(action === "Try again" ? 1 : 0);
  expect(way.onSignIn).toHaveBeenCalledTimes(action === "Sign in" ? 1 : 0);
  // While loading, the buttons must be gone, including the one for signing in.
  rerender(<HomeErrorState {...props} loading />);
  expect(screen.queryByRole("button")).toBeNull();
});
