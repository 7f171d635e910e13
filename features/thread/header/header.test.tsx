/*
 * Tests the header from its rules up to its drawn buttons: seats and their widths, names inside a
 * group's drawing, the settings route, published titles and the options for a chat's route. Those
 * options hold functions, which a helper calls and renders without a navigator. Published titles
 * live in a map shared by all tests here, so the header is drawn under a key for which none is
 * published and has to rely on the route alone.
 */
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { t } from "#i18n/t.ts";
import { useBotActionsMenu } from "./bot-actions-menu.ts";
import { chatRouteHeader } from "./chat-route-header.tsx";
import { chatSettingsRoute } from "./chat-settings-route.ts";
import { type ChatTitle, publishChatTitle, useChatTitle } from "./chat-titles.ts";
import { groupSeats, groupSeatsWidth } from "./group-seat-rules.ts";
import { GroupSeats } from "./group-seats.tsx";

// An empty router is enough, as no test here presses a button that opens a route.
vi.mock("expo-router", () => ({ router: {} }));

/**
 * One more than the limit of four, so that slices of it cover both a full row and the count in its
 * last seat.
 */
const members = ["a", "b", "c", "d", "e"].map((botId) => ({
  botId,
  name: botId,
  color: "#FF0000",
}));

// Each seat after the first adds 17.5: two take 28 + 17.5 = 45.5, four take 80.5. Five members are
// as wide as four, since the last two share the seat "+2".
test.each([
  [0, ["group"], 28],
  [1, ["a", "group"], 45.5],
  [2, ["a", "b"], 45.5],
  [4, ["a", "b", "c", "d"], 80.5],
  [5, ["a", "b", "c", "+2"], 80.5],
])("a group of %i has the seats %j", (count, seats, width) => {
  const shown = groupSeats(members.slice(0, count));
  const names = shown.map((seat) => {
    if (seat.kind === "member") return seat.member.botId;
    return seat.kind === "more" ? `+${seat.count}` : seat.kind;
  });
  expect(names).toEqual(seats);
  expect(groupSeatsWidth(shown.length)).toBe(width);
});

test("mascots sit in a group as themselves, each in its own color", () => {
  const mascots = ["#3B82F6", "#10B981"].map((color, index) => ({
    ...members[index]!,
    color,
    avatarSet: "tovela" as const,
  }));
  const { container } = render(<GroupSeats members={mascots} />);
  const paints = [...container.querySelectorAll("radialGradient")].map(({ id }) => id);
  // Without the count, the check for distinct ids would also pass on a drawing with no gradients.
  expect(paints).toHaveLength(26);
  expect(new Set(paints).size).toBe(26);
  // The references must have been renamed along with the ids, or the fills would point nowhere.
  expect(container.querySelector(`[fill="url(#${paints[0]})"]`)).not.toBeNull();
});

test("a chat has settings unless it can only be read", () => {
  const bot = { botId: "b", readOnly: false };
  expect(chatSettingsRoute(bot)?.pathname).toBe("/bot-settings");
  // With both ids given, the group wins.
  expect(chatSettingsRoute({ ...bot, groupId: "g" })?.pathname).toBe("/group-settings");
  expect(chatSettingsRoute({ ...bot, readOnly: true })).toBeNull();
  expect(chatSettingsRoute({ readOnly: false })).toBeNull();
});

const title = (name: string): ChatTitle => ({
  bot: undefined,
  status: undefined,
  composing: false,
  name,
  members: undefined,
  settings: null,
});

test("a title stays until its own screen takes it away", () => {
  const takeOldAway = publishChatTitle("one", title("Old"));
  const takeNewAway = publishChatTitle("one", title("New"));
  publishChatTitle("two", title("Other"));
  const { result } = renderHook(() => useChatTitle("one"));
  // By now "one" holds another object, and removal compares by identity, so this leaves the newer
  // title alone.
  act(() => takeOldAway());
  expect(result.current?.name).toBe("New");
  act(() => takeNewAway());
  expect(result.current).toBeUndefined();
});

const narrow = { split: false, inboxHidden: false, foldActive: false };

/**
 * Returns the labels of the buttons from left to right. Outside a split view the options have no
 * `headerLeft`, only the visible back button, so an empty one is put in first and overwritten
 * where there is a real one.
 */
function drawHeader(params: object, split = narrow) {
  const options = chatRouteHeader({ key: "new", params }, t, split);
  const { headerTitle, headerRight, headerLeft } = { headerLeft: () => null, ...options };
  render(
    <>
      {headerLeft()}
      {headerTitle()}
      {headerRight()}
    </>,
  );
  return screen.getAllByRole("button").map((button) => button.getAttribute("aria-label"));
}

// Without a name in route or inbox the title falls back to "Bot". For an archived bot it loses the
// part about settings, and "Restore" takes the place of "Bot actions". On a folded display nothing
// is drawn on the left.
test.each([
  ["a bot", { botId: "b", name: "Ada" }, narrow, ["Ada, Chat settings", "Bot actions"]],
  ["a group", { groupId: "g", name: "Team" }, narrow, ["Team, Group settings", "Group settings"]],
  ["an archived bot", { botId: "b", name: "Ada", readOnly: "1" }, narrow, ["Ada", "Restore"]],
  [
    "a bot beside the inbox",
    { botId: "b" },
    { ...narrow, split: true },
    ["Hide chats", "Bot, Chat settings", "Bot actions"],
  ],
  [
    "a bot beside a hidden inbox",
    { botId: "b" },
    { ...narrow, split: true, inboxHidden: true },
    ["Show chats", "Bot, Chat settings", "Bot actions"],
  ],
  [
    "a bot on a folded display",
    { botId: "b" },
    { ...narrow, split: true, foldActive: true },
    ["Bot, Chat settings", "Bot actions"],
  ],
])("the header of %s is complete before its screen is there", (_, params, split, buttons) => {
  expect(drawHeader(params, split)).toEqual(buttons);
});

const menuOf = (routeKey: string) => renderHook(() => useBotActionsMenu(routeKey)).result;

test("Bot actions, pressed before the screen is there, opens the menu of that chat alone", () => {
  drawHeader({ botId: "b" });
  fireEvent.click(screen.getByRole("button", { name: "Bot actions" }));
  // Asking for another chat's menu first also shows that this doesn't use up the request waiting
  // for "new".
  expect(menuOf("covered").current.isOpen).toBe(false);
  const menu = menuOf("new");
  expect(menu.current.isOpen).toBe(true);
  act(() => menu.current.close());
  expect(menu.current.isOpen).toBe(false);
});
