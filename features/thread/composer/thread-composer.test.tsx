/*
 * Drives the whole composer the way a person would, with typing, keys and taps, and checks what is
 * offered, what is called and what the snapshot holds. `open` renders it with spies for the
 * actions and returns a way to change its props. The later tests run on fake time and pin down how
 * soon after a button has appeared or changed a tap on it counts. They switch back to real timers
 * at their end.
 */
import { act, createEvent, fireEvent, render, screen } from "@testing-library/react";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";
import { createThreadHeaderStyles } from "../header/header-styles.ts";
import { ThreadComposer } from "./thread-composer.tsx";
import type { ComposerHandle, ThreadComposerProps } from "./types.ts";

/**
 * Id and name are the same, so that an expected mention can be built from the name alone.
 */
const bot = (name: string): ComposerMentionOption => ({ kind: "bot", id: name, name });
/**
 * The word "first" occurs only in the description, behind a line break, which lets a test search
 * for it there.
 */
const plan = {
  id: "1",
  name: "Plan",
  description: "Thinks\nfirst",
  source: "user",
  readOnly: false,
} as const;

/**
 * Props given to `show` win over those given to `open`, which win over the defaults. `show`
 * doesn't remember earlier calls, so whatever should stay changed has to be passed again each
 * time.
 */
function open(props: Partial<ThreadComposerProps> = {}) {
  const composer = createRef<ComposerHandle>();
  const actions = {
    send: vi.fn(),
    stop: vi.fn(),
    onSlashAction: vi.fn(),
    onMentionRequested: vi.fn(),
  };
  const composerWith = (more: Partial<ThreadComposerProps>) => (
    <ThreadComposer
      ref={composer}
      composerPrompt="Message Ada"
      composerMentionTargets={[bot("Ada"), bot("Adam"), bot("Bob")]}
      agentSkills={[plan]}
      working={false}
      attachActions={[]}
      attachFrom={vi.fn()}
      startVoiceCall={vi.fn()}
      sending={false}
      styles={createThreadHeaderStyles()}
      {...actions}
      {...props}
      {...more}
    />
  );
  const { rerender } = render(composerWith({}));
  return {
    ...actions,
    // Read from the ref at each call, as the handle exists only after rendering.
    handle: () => composer.current!,
    show: (more: Partial<ThreadComposerProps>) => rerender(composerWith(more)),
  };
}

const field = () => screen.getByRole<HTMLTextAreaElement>("textbox", { name: "Message Ada" });
const type = (value: string) => fireEvent.change(field(), { target: { value } });
const nameOf = (element: HTMLElement) => element.getAttribute("aria-label");
const options = () => screen.queryAllByRole("option").map(nameOf);

/** True when the field still does with the key what fields do. */
const press = (key: string, more: object = {}) => fireEvent.keyDown(field(), { key, ...more });

test("a mention is chosen with the keys, which a screen reader follows", () => {
  const { handle, onMentionRequested } = open();
  type("hi @a");
  expect(onMentionRequested).toHaveBeenCalled();
  expect(options()).toEqual(["@Ada", "@Adam"]);
  // From the first row the highlight goes round to the last.
  press("ArrowUp");
  const chosen = screen.getByRole("option", { selected: true });
  expect(nameOf(chosen)).toBe("@Adam");
  // The focus stays in the field, so this attribute is what tells a screen reader which row is
  // meant.
  expect(field().getAttribute("aria-activedescendant")).toBe(chosen.id);

  expect(press("Enter", { shiftKey: true })).toBe(true);
  expect(press("Enter", { keyCode: 229 })).toBe(true); // ends a Japanese word in Safari
  expect(press("Enter")).toBe(false);
  expect(field().value).toBe("hi @Adam ");
  expect(field().selectionStart).toBe(9);
  expect(options()).toEqual([]);
  expect(press("Enter")).toBe(true); // breaks the line
  expect(handle().snapshot()).toMatchObject({ promptText: "hi @Adam", mentions: [bot("Adam")] });
});

test("Escape closes the list until something else is typed", () => {
  open();
  type("@");
  expect(press("Escape")).toBe(false);
  expect(options()).toEqual([]);
  type("@b");
  expect(options()).toEqual(["@Bob"]);
});

test("a skill is chosen after a slash and taken away by a backspace", () => {
  const { handle, onSlashAction } = open();
  type("/");
  // An empty query matches everything, with the skill ahead of the actions.
  expect(options()).toEqual([
    "Skill Plan",
    "Chat Settings",
    "Settings: General",
    "Settings: Usage",
  ]);
  type("/first");
  fireEvent.click(screen.getByRole("option", { name: "Skill Plan" }));
  // The chosen skill is put back in front of the prompt when it is serialized.
  expect(handle().snapshot().promptText).toBe("/Plan");
  press("Backspace");
  expect(screen.queryByRole("button", { name: "Remove skill Plan" })).toBeNull();

  type("/usage");
  // No arrow key is needed, since the first row starts out highlighted. An action runs at once and
  // leaves no text behind.
  press("Enter");
  expect(onSlashAction).toHaveBeenCalledWith("settings-usage");
  expect(field().value).toBe("");
});

test("only something can be sent, and the field keeps the focus", () => {
  const { send, handle } = open();
  const button = screen.getByRole("button", { name: "Send" });
  // Blanks and line breaks alone are nothing to send.
  type(" \n");
  expect(button.getAttribute("aria-disabled")).toBe("true");
  type("hi");
  field().focus();
  // Created apart from its dispatch, so that the event can be asked afterwards whether its default
  // was prevented.
  const mouseDown = createEvent.mouseDown(button);
  fireEvent(button, mouseDown);
  expect(mouseDown.defaultPrevented).toBe(true); // else the button would take the focus
  fireEvent.click(button);
  expect(send).toHaveBeenCalledTimes(1);
  expect(field().value).toBe("hi"); // until the message is queued

  act(() => button.focus());
  act(() => handle().reset());
  expect(field().value).toBe("");
  expect(document.activeElement).toBe(field());
});

/**
 * The pointer event comes first, as with a finger. A click without it counts as one made by keys,
 * which a later test relies on.
 */
function tap(name: string) {
  const button = screen.getByRole("button", { name });
  fireEvent.pointerDown(button);
  fireEvent.click(button);
}

const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

test("a tap that is meant for Send neither calls the bot nor stops it", () => {
  vi.useFakeTimers();
  const startVoiceCall = vi.fn();
  const { handle, stop, show } = open({ botId: "ada", startVoiceCall });
  const calls = () => [startVoiceCall, stop].map(({ mock }) => mock.calls.length);
  type("hi");
  tap("Send");
  wait(1500);
  act(() => handle().reset()); // storing the message may take a while
  // Call has only just taken the place of Send, so this tap is still taken for a second one on
  // Send.
  tap("Call");
  wait(700);
  show({ working: true }); // and the bot may begin late
  tap("Stop");
  expect(calls()).toEqual([0, 0]);
  // Call has now been there for 1400 ms and Stop for 700, and both taps count.
  wait(700);
  tap("Call");
  tap("Stop");
  expect(calls()).toEqual([1, 1]);

  // Typing makes Stop wait longer: a tap after 1400 ms is dropped and one after 1500 counts. The
  // dropped tap doesn't start the wait again.
  type("and");
  wait(1400);
  tap("Stop");
  expect(calls()).toEqual([1, 1]);
  wait(100);
  tap("Stop");
  expect(calls()).toEqual([1, 2]);
  vi.useRealTimers();
});

test("a tap that is meant for Stop doesn't call the bot, but one in a chat that just opens does", () => {
  vi.useFakeTimers();
  const startVoiceCall = vi.fn();
  const { show } = open({ botId: "ada", startVoiceCall, working: true });
  // Stop was there for only 300 ms after opening, too short for anyone to be aiming at it, so Call
  // works at once. After 600 ms of Stop further down, Call is held back: refused at 600 ms,
  // accepted at 700.
  wait(300);
  show({ working: false }); // the list of chats didn't know yet that the bot had finished
  tap("Call");
  expect(startVoiceCall).toHaveBeenCalledTimes(1);
  show({ working: true });
  wait(600);
  show({ working: false });
  wait(600);
  tap("Call");
  expect(startVoiceCall).toHaveBeenCalledTimes(1);
  wait(100);
  tap("Call");
  expect(startVoiceCall).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test("a tap that is meant for Stop sends nothing half written, and one for Send records nothing", async () => {
  vi.useFakeTimers();
  // With managed voice the composer doesn't offer Call, even with a bot and no text.
  const voiceStatus = { managed: true, transcription: true };
  const { send, show } = open({ working: true, botId: "ada", voiceStatus });
  // Waits for dynamically imported modules, so that the buttons are complete before the clock is
  // moved.
  await act(() => vi.dynamicImportSettled());
  type("half a mess");
  wait(1500);
  show({ working: false });
  wait(600);
  // The text is 2100 ms old, but the bot finished only 600 ms ago, so the tap may have been meant
  // for Stop.
  tap("Send");
  expect(send).not.toHaveBeenCalled();
  tap("语音输入"); // has come to stand where Send was
  // A button for cancelling would show that a recording had begun.
  expect(screen.queryByRole("button", { name: "取消录音" })).toBeNull();
  const button = screen.getByRole("button", { name: "Send" });
  act(() => button.focus()); // by keys, which always mean it
  fireEvent.click(button);
  expect(send).toHaveBeenCalledTimes(1);
  act(() => button.blur());
  // Makes 700 ms since the bot finished, from where a tap counts again.
  wait(100);
  tap("Send");
  expect(send).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

// The counterpart of the test before: there the last change lay 1500 ms before the bot finished
// and Send was held back for a while, here it lies 1400 ms before and Send works after the same
// 600 ms. Typing, choosing a skill and attaching a file all count as such a change.
test.each<[string, () => void, Partial<ThreadComposerProps>?]>([
  ["written", () => type("/plan it")],
  ["chosen a skill", () => fireEvent.click(screen.getByRole("option", { name: "Skill Plan" }))],
  ["attached a file", () => {}, { attachmentIds: ["1"] }],
])("whoever has just %s can send it at once when the bot has finished", (_, prepare, props) => {
  vi.useFakeTimers();
  const { send, show } = open({ working: true });
  // Opens the list, so that there is a skill row for the second case to click.
  type("/plan");
  wait(1500);
  act(prepare);
  show({ working: true, ...props });
  wait(1400);
  show({ working: false, ...props });
  wait(600);
  tap("Send");
  expect(send).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
});

// Call needs a bot, no running call and nothing to send; each further row breaks one of these. An
// attachment counts as content although the field is empty.
test.each<[string, Partial<ThreadComposerProps>]>([
  ["Call", {}],
  ["Send", { botId: undefined }],
  ["Send", { onCall: true }],
  ["Send", { attachmentIds: ["1"] }],
])("an empty composer offers to %s with %j", (name, props) => {
  open({ botId: "ada", ...props });
  // Compares the full list in order, so a button too many fails as well.
  expect(screen.getAllByRole("button").map(nameOf)).toEqual(["Attach file", name]);
});
