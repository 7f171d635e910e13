/*
 * Tests a bot's chat from opening it to sending, stopping, clearing and restoring, with the screen
 * drawn against a local service and a router made for tests. beforeEach points the route at the
 * bot named Ada; openThread draws the screen, and openHeader draws the header apart from it, out
 * of what stack holds by then. Faults on the service hold, delay or fail a request, and have to be
 * set before the step that sends it.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import type { ReactNode } from "react";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { clearUnsentSends } from "#client/outbox/outbox.ts";
import { loadSessionToken, saveSessionToken } from "#client/session/session.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { AlertHost } from "#platform/controls/alert.tsx";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { inOwnSpace } from "#ui/frame/own-space.tsx";
import { chatRouteHeader } from "../header/chat-route-header.tsx";
import { ThreadRoute } from "./thread-route.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));
// vi.mock is hoisted above the imports, so React is imported inside the factory instead of being
// taken from the top of the file.
vi.mock("expo-router/react-navigation", async () => {
  const { createContext } = await import("react");
  return {
    HeaderHeightContext: createContext(undefined),
    // The one route has the same key that openHeader passes.
    useNavigationState: (select: (state: object) => unknown) =>
      select({ routes: [{ name: "thread", key: "screen-1" }] }),
  };
});

const service = serviceForEachTest({ pace: 1 });

/** For what the local service doesn't offer. */
const accept = (procedure: string) => service.fault({ procedure, status: 200 });

beforeEach(async () => {
  // The params are a new object for each test, so a readOnly or spaceId set by one test doesn't
  // reach the next.
  const { current } = await rpc("spaces/list");
  stack.params = { botId: current.bots.find(({ name }) => name === "Ada")!.id };
});
// The outbox isn't part of the rendered screen, so what a test left unsent is cleared separately.
afterEach(() => clearUnsentSends());

const inWindow = (children: ReactNode) => (
  <KeyboardProvider>
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      {children}
      <AlertHost colorScheme="dark" okLabel="OK" />
    </SafeAreaInsetsContext>
  </KeyboardProvider>
);

/**
 * Wrapped once, outside the tests: a new component type on each draw would make React mount the
 * screen afresh and lose its state.
 */
const Route = inOwnSpace(ThreadRoute);

async function openThread() {
  const { rerender } = render(inWindow(<Route />));
  // Events of the server draw the thread by themselves, whenever they come.
  Reflect.set(globalThis, "IS_REACT_ACT_ENVIRONMENT", false);
  return { draw: () => rerender(inWindow(<Route />)) };
}

/** Draws the header as the stack would. */
function openHeader() {
  const split = { split: false, inboxHidden: false, foldActive: false };
  const first = chatRouteHeader({ key: "screen-1", params: stack.params }, t, split);
  // Options in the stack win over those of the first header, as they are spread last.
  const { headerTitle, headerRight } = { ...first, ...stack.options };
  return within(
    render(
      <>
        {headerTitle()}
        {headerRight()}
      </>,
    ).container,
  );
}

/**
 * A step is a pair, of which the second part is where it leads.
 */
const opened = () => stack.steps.map(([, to]) => to);
const findList = () => screen.findByRole("log", { name: "Messages" });
const findField = () => screen.findByRole("textbox", { name: /^Message/ });
const press = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

async function write(text: string) {
  fireEvent.change(await findField(), { target: { value: text } });
  await press("Send");
}

/** What a screen reader says by itself. */
const announced = () =>
  [...document.querySelectorAll("[aria-live=polite]")].map(({ textContent }) => textContent);

test("a message stands there at once, and the reply comes in below it", async () => {
  await openThread();
  const list = within(await findList());
  await list.findByText("What can you do?");
  // Held before the message is written, so that the sending state lasts until the release and can
  // be looked for.
  await service.fault({ procedure: "threads/send", held: true });
  await write("hi");
  await list.findByRole("button", { name: "hi. Sending…" });
  await service.release();
  await list.findByText(/to see what I can do/);
  await waitFor(() => expect(screen.queryByLabelText("Ada is working")).toBeNull());
  // The message must not stand there twice, once as sent from here and once as the server has it.
  expect(list.getAllByText("hi")).toHaveLength(1);
  // The reply, once, and nothing that was there before.
  await waitFor(() =>
    expect(announced()).toEqual([expect.stringMatching(/^Ada: .*what I can do/)]),
  );
});

test("a chat is drawn at once when home has found out who is signed in", async () => {
  await rpc("me");
  await openThread();
  // A query without waiting: the field has to be there straight after the first draw. With
  // findField the test would pass for a late one too.
  expect(screen.queryByRole("textbox", { name: /^Message/ })).not.toBeNull();
});

test("a bot is shown as working until it is stopped", async () => {
  await openThread();
  await write("long"); // on a busy machine a short reply is over before anything is rendered
  await screen.findByLabelText("Ada is working");
  await sleep(500); // so soon after Send it would be a double tap's second
  await press("Stop");
  await waitFor(() => expect(screen.queryByLabelText("Ada is working")).toBeNull());
});

test("a run that failed says why, and more on request", async () => {
  await openThread();
  await write("fail");
  const notice = within(await screen.findByRole("alert"));
  notice.getByText(/limit/);
  fireEvent.click(notice.getByText("Details"));
  await press("Technical details");
  await screen.findByText("429");
  await press("Close");
  await waitFor(() => expect(screen.queryByText("Technical details")).toBeNull());
  // The next message has to take the notice of the old failure away.
  await write("hi");
  await waitFor(() => expect(screen.queryByRole("alert")).toBeNull());
});

test("the header names the bot and leads to what can be done with it", async () => {
  await openThread();
  // beforeEach sets no name, so it has to turn up while the thread opens. openHeader reads the
  // params a single time and must come after that.
  await waitFor(() => expect(stack.params["name"]).toBe("Ada"));
  const header = openHeader();
  await header.findByText("Ada");
  fireEvent.click(header.getByRole("button", { name: "Ada, Chat settings" }));
  const { botId, spaceId } = stack.params;
  expect(opened()).toEqual([{ pathname: "/bot-settings", params: { botId, spaceId } }]);

  // Meant for the first attempt. The second one below has to go through, without a fault set for
  // it.
  await service.fault({ procedure: "threads/clear", status: 500 });
  fireEvent.click(header.getByRole("button", { name: "Bot actions" }));
  await press("Clear conversation");
  await press("Clear");
  await screen.findByRole("alertdialog", { name: "Could not clear conversation" });
  await press("OK");
  // Asked without waiting: after the failure the messages must still be there.
  screen.getByText("What can you do?");

  fireEvent.click(header.getByRole("button", { name: "Bot actions" }));
  await press("Clear conversation");
  await press("Clear");
  await waitFor(() => expect(screen.queryByText("What can you do?")).toBeNull());
});

test("an archived bot's chat can only be read until the bot is restored", async () => {
  stack.params["readOnly"] = "1";
  await accept("bots/restore");
  const { draw } = await openThread();
  const list = within(await findList());
  await list.findByText("What can you do?");
  expect(screen.queryByRole("textbox")).toBeNull();
  const header = openHeader();
  expect(header.queryByRole("button", { name: "Bot actions" })).toBeNull();
  fireEvent.click(header.getByRole("button", { name: "Restore" }));
  await waitFor(() => expect(stack.params["readOnly"]).toBe("0"));
  // Drawn anew by hand, so that the screen takes up the changed params.
  draw();
  await findField();
});

test("a new session of the same person keeps what is being written", async () => {
  await openThread();
  fireEvent.change(await findField(), { target: { value: "Half a thou" } });
  await saveSessionToken(await loadSessionToken());
  // The field has to vanish first. Otherwise the next line could find the old one, and would prove
  // nothing about a draft that outlasts the change of session.
  await waitFor(() => expect(screen.queryByRole("textbox")).toBeNull());
  expect(await findField()).toHaveProperty("value", "Half a thou");
});

test("a chat of another space waits until that is selected", async () => {
  const { spaces } = await rpc("spaces/list");
  // Picks a space other than the one that the chat belongs to, so that opening the chat has to
  // switch back.
  await selectSpace(spaces.find(({ id }) => id !== service.spaceId)!.id);
  stack.params["spaceId"] = service.spaceId;
  await service.fault({ procedure: "me", delay: 50 }); // the space changes while it is on its way
  await openThread();
  await findList();
  expect(selectedSpaceId()).toBe(service.spaceId);
});

test("a chat without a usable space leads home", async () => {
  // A blank is a param that is there but names no space.
  stack.params["spaceId"] = " ";
  await openThread();
  await screen.findByText("Could not switch spaces");
  await press("Return to inbox");
  expect(opened()).toEqual(["/"]);
});
