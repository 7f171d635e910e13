/*
 * Runs the composer, the outbox and the thread's actions against a test service, from the press on
 * a button to what the server has stored. Chat joins the real hooks with a small list of unsent
 * messages, where a press on an entry retries it and a press on its "No" button discards it. Most
 * tests open a chat, type, send and then compare the entry's state, the field and received(). The
 * outbox and the pending files live outside the component, so a test can leave a chat and open it
 * again.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from "@testing-library/react";
import { Fragment, useSyncExternalStore } from "react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { currentOutboxScope } from "#client/outbox/outbox-scope.ts";
import { clearUnsentSends, listUnsentSends } from "#client/outbox/outbox.ts";
import { deliveryAdapter } from "#client/outbox/retry-triggers.ts";
import { useThreadFeedback } from "#client/outbox/thread-feedback.ts";
import { OUTBOX_MAX_ENTRIES, type UnsentAttachment } from "#client/outbox/unsent-send.ts";
import { setSelectedSpace } from "#client/session/space.ts";
import { AlertHost } from "#platform/controls/alert.tsx";
import { files } from "#platform/device/files.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import type { ComposerMentionOption } from "#shared/composer/mentions.ts";
import { serviceForEachTest } from "#tests/service.ts";
import type { SkippedFile } from "../attachments/attachment-limits.ts";
import type { AttachmentSource } from "../attachments/attachment-sources.ts";
import { createPendingAttachments } from "../attachments/pending-attachments.ts";
import { ThreadComposer } from "../composer/thread-composer.tsx";
import { createThreadHeaderStyles } from "../header/header-styles.ts";
import { ThreadScrollBehavior } from "../scroll/thread-scroll-behavior.ts";
import { answerThreadMessage, reactToMessage } from "./thread-actions.ts";
import { useReply } from "./use-reply.ts";
import { useThreadSend } from "./use-thread-send.ts";

/**
 * vi.mock is lifted above the imports, so the list its router writes to has to be lifted as well.
 */
const opened = vi.hoisted((): unknown[] => []);
vi.mock("expo-router", () => ({
  router: { navigate: (route: unknown) => opened.push(route) },
  // Always in front, which lets a delivered message refresh the thread or open the group it went
  // to.
  useNavigation: () => ({ isFocused: () => true }),
}));

const service = serviceForEachTest();
let botId: string;
let pending = createPendingAttachments();

beforeEach(() => {
  // Emptied in place, because the mocked router and openBotChat hold on to this same array.
  opened.length = 0;
  pending = createPendingAttachments();
  botId = service.botId;
});
afterEach(() => {
  vi.restoreAllMocks();
  // Entries outlive the chat that made them and would otherwise turn up in the next test.
  clearUnsentSends();
});

const group: ComposerMentionOption = { kind: "group", id: "g1", name: "Team" };
const routine: ComposerMentionOption = { kind: "routine", id: "r1", name: "Daily", botId: "b" };
const screenParts = {
  readOnly: false,
  history: { pinnedAroundRef: { current: null } },
  mentionBotsRef: { current: [{ id: "bob", name: "Bob" }] },
  showLatest() {},
  markCaughtUp() {},
  cancelFocusPrompt() {},
  // Goes into the same list as the router's routes, so one comparison covers both ways of opening
  // a chat.
  openBotChat: (bot: object) => void opened.push(bot),
};

/** The foot of a chat, with what it has sent. */
function Chat({ refresh }: { refresh: () => Promise<undefined> }) {
  const attached = useSyncExternalStore(pending.subscribe, pending.read).files;
  const feedback = useThreadFeedback(botId, newClientId, undefined);
  const thread = useThreadSend({
    ...screenParts,
    botId,
    threadKey: botId,
    isThreadEmpty: false,
    scroll: { behavior: { current: new ThreadScrollBehavior() } },
    feedback,
    attachments: {
      pendingAttachments: attached,
      setPendingAttachments: pending.setFiles,
      setAttachmentNotice: pending.setNotice,
    },
    isCurrentTarget: (bot, ofGroup) => bot === botId && !ofGroup,
    refresh,
  });
  return (
    <>
      {feedback.unsentSends.map((entry) => (
        <Fragment key={entry.clientNonce}>
          <button onClick={() => thread.retry(entry)}>
            {`${entry.payload.displayText}: ${entry.state}`}
          </button>
          <button
            onClick={() => feedback.discard(entry)}
          >{`No ${entry.payload.displayText}`}</button>
        </Fragment>
      ))}
      <ThreadComposer
        ref={thread.composerRef}
        composerPrompt="Message"
        composerMentionTargets={[group, routine]}
        agentSkills={[]}
        working
        attachActions={[]}
        attachFrom={() => {}}
        startVoiceCall={() => {}}
        onMentionRequested={() => {}}
        attachmentIds={attached.map(({ id }) => id)}
        sending={thread.sending}
        send={thread.send}
        stop={thread.stop}
        onSlashAction={thread.runSlashAction}
        styles={createThreadHeaderStyles()}
      />
      <AlertHost colorScheme="dark" okLabel="OK" />
    </>
  );
}

async function open() {
  const refresh = vi.fn(async () => undefined);
  const { unmount } = render(<Chat refresh={refresh} />);
  // Waits until the outbox has a scope, so that the tests start with a chat that is ready to send.
  await waitFor(() => expect(currentOutboxScope()).toBeDefined());
  return { refresh, leave: unmount };
}

/** A photo that is still being read. Returns what ends that. */
async function choosePhoto() {
  // The test holds this promise. The source reports the photo as chosen at once and passes the
  // promise on as its reading, so a message can be sent while the photo is still unread.
  const { promise, resolve } = Promise.withResolvers<UnsentAttachment | SkippedFile>();
  const photo = { id: "p", name: "cat.png" };
  const source: AttachmentSource = async (_, __, pick) => {
    pick?.onChosen([{ ...photo, reading: promise }]);
    const read = await promise;
    return "reason" in read
      ? { attachments: [], skipped: [read] }
      : { attachments: [read], skipped: [] };
  };
  const added = pending.add(source, botId, 1000);
  // The field may be empty here, so the button is the sign that the photo has reached the
  // composer.
  await screen.findByRole("button", { name: "Send" });
  return async (isReadable = true) => {
    const read = { ...photo, mimeType: "image/png", contentBase64: "YQ==" };
    resolve(isReadable ? read : { name: photo.name, reason: "over 1 MiB" });
    // Waits for the pending files to deal with the outcome too, not just for the photo to be read.
    await added;
  };
}

const field = () => screen.getByRole<HTMLTextAreaElement>("textbox", { name: "Message" });
const type = (value: string) => fireEvent.change(field(), { target: { value } });
const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));

/**
 * The user's texts on the server, in order and with repeats, so a message sent twice would show
 * twice. The first one is cut off, which leaves an empty list when a test has sent nothing.
 */
async function received() {
  const { messages } = await rpc("threads/get", { botId });
  const own = messages.filter(({ role }) => role === "user").flatMap(({ blocks }) => blocks);
  return own.flatMap((block) => (block.kind === "text" ? block.text : [])).slice(1);
}

test.each([
  ["Send", () => press("Send")],
  ["Ctrl+Enter", () => fireEvent.keyDown(field(), { key: "Enter", ctrlKey: true })],
])("after %s twice, a message stands there at once and reaches the server once", async (_, go) => {
  const { refresh } = await open();
  type("hi");
  // Both go out in the same turn, before the first has had time to clear the field.
  go();
  go();
  await act(async () => {}); // no timer, no answer
  expect(screen.getByRole("button", { name: "hi: pending" })).toBeDefined();
  expect(field().value).toBe("");
  // The refresh follows the server's acceptance, so the count after it includes the delivered
  // message.
  await waitFor(() => expect(refresh).toHaveBeenCalled());
  expect(await received()).toEqual(["hi"]);
});

test("without the server a message waits, and leaves once when it is back", async () => {
  await open();
  // A 503 leaves the message queued without an alert. The 400 in the next test is an answer from
  // the server, so there the message is refused and the person is told.
  await service.fault({ procedure: "threads/send", status: 503 });
  type("hi");
  press("Send");
  const bubble = await screen.findByRole("button", { name: "hi: queued" });
  expect(screen.queryByRole("alertdialog")).toBeNull();
  await screen.findByText("Could not reach the server"); // for those who don't see the bubble
  fireEvent.click(bubble);
  await waitFor(async () => expect(await received()).toEqual(["hi"]));
});

test("a message that the server refuses stays in the chat", async () => {
  await open();
  await service.fault({ procedure: "threads/send", status: 400, message: "Too rude" });
  type("hi");
  press("Send");
  await screen.findByRole("alertdialog", { name: "Failed to send message" });
  press("OK");
  expect(screen.getByRole("button", { name: "hi: refused" })).toBeDefined();
  expect(await received()).toEqual([]);
});

test("a full outbox refuses the message, which stays in the composer", async () => {
  await open();
  await service.fault({ procedure: "threads/send", status: 503 });
  // Each message has its own number, so the wait below finds the entry just made and not an
  // earlier one.
  for (let count = 1; count <= OUTBOX_MAX_ENTRIES; count += 1) {
    type(`${count}`);
    press("Send");
    await screen.findByRole("button", { name: `${count}: queued` });
  }
  type("one more");
  press("Send");
  const alert = await screen.findByRole("alertdialog", { name: "Failed to send message" });
  expect(alert.textContent).toContain("Too many unsent messages");
  press("OK");
  // The outbox never took the message, so the field must not be cleared. This differs from a
  // message that fails once it stands in the chat.
  expect(field().value).toBe("one more");
});

test("messages that can't be stored wait in their chat, in their order", async () => {
  await open();
  // Stays in force until it is restored below, so both messages fail to be stored.
  const full = vi.spyOn(files, "flush").mockRejectedValue(new Error("Full"));
  for (const text of ["one", "two"]) {
    type(text);
    press("Send");
    const alert = await screen.findByRole("alertdialog", { name: "Failed to send message" });
    expect(alert.textContent).toContain("Free up some space");
    press("OK");
  }
  expect(field().value).toBe("");
  expect(screen.getAllByText(/: failed$/).map((each) => each.textContent)).toEqual([
    "one: failed",
    "two: failed",
  ]);
  // Storing works again from here. The messages are retried one at a time, each awaited, which
  // fixes the order in which the server gets them.
  full.mockRestore();
  press("one: failed");
  await waitFor(async () => expect(await received()).toEqual(["one"]));
  press("two: failed");
  await waitFor(async () => expect(await received()).toEqual(["one", "two"]));
});

test("one that can't be stored after its chat was left waits there", async () => {
  const { leave } = await open();
  const { promise, reject } = Promise.withResolvers<void>();
  // Holds back one flush, so the entry is already shown as queued while its storing is undecided.
  // The chat can then be left before the failure comes.
  vi.spyOn(files, "flush").mockReturnValueOnce(promise);
  type("hi");
  press("Send");
  await screen.findByRole("button", { name: "hi: queued" });
  leave();
  reject(new Error("Full"));
  // No chat is on the screen now, so the outbox is asked directly. The alert appears once the chat
  // is open again.
  await waitFor(() => expect(listUnsentSends()).toMatchObject([{ state: "failed" }]));
  await open();
  const alert = await screen.findByRole("alertdialog", { name: "Failed to send message" });
  expect(alert.textContent).toContain("Free up some space");
  press("OK");
  press("hi: failed");
  await waitFor(async () => expect(await received()).toEqual(["hi"]));
});

// Each step comes after Send and before the photo is read. None of them may hold up the message or
// part it from its photo.
test.each([
  ["waits", () => {}],
  ["writes on", () => type("and")],
  ["leaves the chat", (leave: () => void) => leave()],
])("the photo comes along when its sender %s", async (_, goOn) => {
  const { leave } = await open();
  const finish = await choosePhoto();
  type("my cat");
  press("Send");
  await screen.findByRole("button", { name: "my cat: queued" });
  // The field and the pending files are emptied at once: the entry in the outbox now holds the
  // unread photo.
  expect([field().value, pending.read().files]).toEqual(["", []]);
  goOn(leave);
  await act(() => finish());
  await waitFor(async () => expect(await received()).toEqual(["my cat"]));
  const { messages } = await rpc("threads/get", { botId });
  const kinds = messages.findLast(({ role }) => role === "user")?.blocks.map(({ kind }) => kind);
  // Sorted, since the order of the blocks isn't what is tested.
  expect(kinds?.toSorted()).toEqual(["image", "text"]);
  // The end of the reading must not put the photo back into the composer.
  expect(pending.read()).toEqual({ files: [], notice: null });
});

test("when the photo can't go along, its sender hears which, and decides about the text", async () => {
  await open();
  const finish = await choosePhoto();
  type("my cat");
  press("Send");
  await screen.findByRole("button", { name: "my cat: queued" });
  // The reading ends with a reason in place of content, and the alert quotes both the name and
  // that reason.
  await act(() => finish(false));
  const alert = await screen.findByRole("alertdialog", { name: "Failed to send message" });
  expect(alert.textContent).toContain("cat.png (over 1 MiB)");
  press("OK");
  expect(await received()).toEqual([]);
  // The message had already taken the photo, so the alert tells of it and the composer shows no
  // notice.
  expect(pending.read().notice).toBeNull();
  press("my cat: failed");
  await waitFor(async () => expect(await received()).toEqual(["my cat"]));
});

test("a message behind a slow photo waits in its space, and leaves when the photo is taken back", async () => {
  const { leave } = await open();
  // What ends the reading is thrown away, so this photo never gets ready. "second" can leave only
  // when "first" is discarded.
  await choosePhoto();
  type("first");
  press("Send");
  await screen.findByRole("button", { name: "first: queued" });
  leave();
  // The reopened chat starts without files, so the photo belongs to "first" alone.
  pending = createPendingAttachments();
  await open();
  type("second");
  press("Send");
  await screen.findByRole("button", { name: "second: queued" });
  setSelectedSpace("another");
  await act(async () => {});
  // The bot can't be read from the other space, which shows that the switch has taken effect. Back
  // in its own space, nothing may have been delivered.
  expect(await rpc("threads/get", { botId }).catch(() => "another space")).toBe("another space");
  setSelectedSpace(service.spaceId);
  expect(await received()).toEqual([]);
  setSelectedSpace("another");
  // Discarded while the other space is selected: "second" must still reach the space it was
  // written in.
  press("No first");
  const { spaceId } = service;
  await waitFor(async () => {
    // received() reads from the selected space, so each try selects the chat's own first.
    setSelectedSpace(spaceId);
    expect(await received()).toEqual(["second"]);
  });
});

test("what is typed right after Send is neither sent nor lost", async () => {
  await open();
  type("hi");
  press("Send");
  // Typed before the outbox is prepared. The second look at the composer then differs from the
  // draft "hi", and no entry is made for either text.
  type("hi there");
  await act(async () => {});
  expect(field().value).toBe("hi there");
  expect(screen.queryByRole("button", { name: /^hi/ })).toBeNull();
});

// The bare request opens Bob's chat and sends nothing. With a routine it runs that and sends the
// words, opening no chat. With a group the words go there, and the group opens after the delivery.
test.each([
  ["Take me to Bob, please!", undefined, [{ id: "bob", name: "Bob" }], []],
  ["Take me to Bob", routine, [], ["routines/testRun", "threads/send"]],
  [
    "Take me to Bob",
    group,
    [
      {
        pathname: "/group-thread",
        params: { groupId: "g1", name: "Team", spaceId: expect.any(String) },
      },
    ],
    ["threads/send"],
  ],
])("%j with %j opens %j", async (text, mention, places, procedures) => {
  await open();
  // The deliveries are answered here without the server, and the recorded calls give the
  // procedures in their order.
  const request = vi.spyOn(deliveryAdapter, "request").mockResolvedValue({ runId: "run", seq: 1 });
  if (mention) {
    type("@");
    fireEvent.click(screen.getByRole("option", { name: `@${mention.name}` }));
  }
  // Added to what the chosen mention left in the field, since a change replaces the whole value.
  type(field().value + text);
  press("Send");
  await waitFor(() => {
    expect(opened).toEqual(places);
    expect(request.mock.calls.map(([procedure]) => procedure)).toEqual(procedures);
  });
});

const isStopDisabled = () =>
  screen.getByRole("button", { name: "Stop" }).getAttribute("aria-disabled") === "true";

test("work that can't be stopped goes on, and the person hears of it", async () => {
  await open();
  await service.fault({ procedure: "threads/stop", status: 500 });
  await waitFor(() => expect(isStopDisabled()).toBe(false)); // it has only just appeared
  press("Stop");
  // Checked without waiting: the button is disabled by the press itself, which keeps a second
  // press from asking again. After the failure it has to work once more.
  expect(isStopDisabled()).toBe(true);
  const alert = await screen.findByRole("alertdialog", { name: "Failed to stop work" });
  expect(alert.textContent).toContain("Try again.");
  press("OK");
  expect(isStopDisabled()).toBe(false);
});

test("a question is answered, and a refused reaction isn't taken for stored", async () => {
  const refresh = () => rpc("threads/get", { botId });
  const chat = { botId, readOnly: false, isCurrentTarget: () => true, refresh };
  const lastText = async () => {
    const message = (await rpc("threads/get", { botId })).messages.at(-1)!;
    return { message, text: JSON.stringify(message.blocks) };
  };
  // Sent past the composer and the outbox, since this test needs just a question from the bot to
  // answer.
  await rpc("threads/send", { botId, text: "ask", clientNonce: "1" });
  await waitFor(async () => expect((await lastText()).text).toContain("Which city"));
  const { message } = await lastText();
  const markRead = vi.fn();
  // A read-only chat must drop the answer before it marks the thread as read. If "Rome" got
  // through, the answer "Paris" below would come too late.
  await answerThreadMessage({ ...chat, readOnly: true, markRead }, message, "Rome");
  expect(markRead).not.toHaveBeenCalled();
  await answerThreadMessage({ ...chat, markRead }, message, "Paris");
  await waitFor(async () => expect((await lastText()).text).toContain("Paris it is."));
  const alerts = render(<AlertHost colorScheme="light" okLabel="OK" />);
  // The message is still the one fetched before "Paris", so it looks unanswered here and the
  // refusal has to come from the server.
  await answerThreadMessage({ ...chat, markRead }, message, "Rome"); // on a screen that lags behind
  await alerts.findByText("This question was already answered.");
  await service.fault({ procedure: "threads/react", status: 500 });
  expect(await reactToMessage(chat, message, "👍")).toBe(false);
});

test("a reply ends when its thread is cleared", () => {
  const { result, rerender } = renderHook((isEmpty: boolean) => useReply("t", isEmpty), {
    initialProps: false,
  });
  act(() => result.current.setReplyTarget({ id: "m", role: "bot", blocks: [] }));
  expect(result.current.replyTarget?.id).toBe("m");
  // The thread is now empty, so the message that was being replied to is gone and the target must
  // go with it.
  rerender(true);
  expect(result.current.replyTarget).toBeNull();
});

test("a file that is attached while the message is prepared keeps the draft", async () => {
  // Rendered without open(), which would wait for the outbox. Send is pressed while that is still
  // being prepared, and the photo arrives in between. The text hasn't changed, so it is the new
  // file alone that keeps the draft in the composer.
  render(<Chat refresh={async () => undefined} />);
  type("see the plan");
  press("Send");
  await choosePhoto();
  await waitFor(() => expect(currentOutboxScope()).toBeDefined());
  await act(async () => {});
  expect(field().value).toBe("see the plan");
});
