/*
 * Draws the thread screen against a locally started service and logs which requests go out after
 * it has been taken down. The router is replaced by `stack`, which holds the params, the header
 * options and the opened routes. Before each test a user signs up, allows the model and selects a
 * space, whose bot goes into the params the screen reads.
 */
import { cleanup, fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import type { ReactNode } from "react";
import { KeyboardProvider } from "react-native-keyboard-controller";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { clearUnsentSends } from "#client/outbox/outbox.ts";
import { saveApiBase } from "#client/session/server-change.ts";
import { loadSessionToken, saveSessionToken } from "#client/session/session.ts";
import { signUp } from "#client/session/sign-in.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { AlertHost } from "#platform/alert.tsx";
// oxlint-disable-next-line no-restricted-imports -- the whole road is walked at the real service
import { startServer } from "#service/server.ts";
import { chatRouteHeader } from "../header/chat-route-header.tsx";
import { ThreadRoute } from "./thread-route.tsx";

interface Options {
  headerTitle?: () => ReactNode;
  headerRight?: () => ReactNode;
}

/** The stack around the screen. */
const stack = vi.hoisted(() => ({
  params: {} as Record<string, string>,
  options: {} as Options,
  opened: [] as unknown[],
}));
// Vitest moves this call above the imports, so `stack` has to come from `vi.hoisted` to exist by
// the time the factory runs.
vi.mock("expo-router", async () => {
  const { useEffect } = await import("react");
  // One object for all renders, so effects that depend on the navigation don't run again each
  // time.
  const navigation = {
    isFocused: () => true,
    // Merges into a new object, but redraws nothing: the screen sees the params at its next
    // render.
    setParams: (params: object) => void (stack.params = { ...stack.params, ...params }),
    setOptions: (options: Options) => void (stack.options = { ...stack.options, ...options }),
  };
  // Push, replace and dismissTo are all recorded alike.
  const open = (route: unknown) => void stack.opened.push(route);
  return {
    useIsFocused: () => true,
    useLocalSearchParams: () => stack.params,
    useNavigation: () => navigation,
    useRoute: () => ({ key: "thread-1" }),
    // The screen counts as focused throughout, so a plain effect will do.
    useFocusEffect: (effect: () => undefined) => useEffect(effect, [effect]),
    router: { push: open, replace: open, dismissTo: open, setParams: navigation.setParams },
  };
});
vi.mock("expo-router/react-navigation", async () => {
  const { createContext } = await import("react");
  return { HeaderHeightContext: createContext(undefined) };
});

let server: Awaited<ReturnType<typeof startServer>>;
let spaceId: string;

/**
 * Tells the service how to answer a procedure from outside the screen.
 */
const order = (fault: object) =>
  fetch(`${server.url}/dev/fault`, { method: "POST", body: JSON.stringify(fault) });
/** For what the local service doesn't offer. */
const accept = (procedure: string) => order({ procedure, status: 200 });

// The order matters: the address must be saved before the sign-up that uses it, and the consent
// needs the scope and version read just before.
beforeEach(async () => {
  stack.opened.length = 0;
  server = await startServer({ pace: 0.2 });
  await saveApiBase(server.url);
  await signUp("ada@example.com", "correct horse", "Ada");
  const { scope, version } = await rpc("aiConsent/status");
  await rpc("aiConsent/allow", { scope, version, keys: ["model:example"] });
  const { current } = await rpc("spaces/list");
  spaceId = current.id;
  await selectSpace(spaceId);
  // Replaces the params whole, so none linger from an earlier test. A missing bot throws here, in
  // the setup.
  stack.params = { botId: current.bots.find(({ name }) => name === "Ada")!.id };
});
afterEach(async () => {
  // The screen goes first, while the service it talks to is still running.
  cleanup();
  clearUnsentSends();
  await server.close();
});

/**
 * Gives the screen the surroundings it expects: keyboard, insets of zero and a host that can draw
 * alerts.
 */
const inWindow = (children: ReactNode) => (
  <KeyboardProvider>
    <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
      {children}
      <AlertHost colorScheme="dark" okLabel="OK" />
    </SafeAreaInsetsContext>
  </KeyboardProvider>
);

async function open() {
  const { rerender } = render(inWindow(<ThreadRoute />));
  // Events of the server draw the thread by themselves, whenever they come.
  Reflect.set(globalThis, "IS_REACT_ACT_ENVIRONMENT", false);
  // Rendering the same tree again is how changed params reach the screen, as the replaced hooks
  // notify nobody.
  return { draw: () => rerender(inWindow(<ThreadRoute />)) };
}

/** Draws the header as the stack would. */
function openHeader() {
  const split = { split: false, inboxHidden: false, foldActive: false };
  const first = chatRouteHeader({ key: "thread-1", params: stack.params }, t, split);
  // What the screen has set wins over what the route gives at first, because it is spread last.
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

const findList = () => screen.findByRole("log", { name: "Messages" });
/**
 * Matches by the start of the name, whatever follows "Message".
 */
const findField = () => screen.findByRole("textbox", { name: /^Message/ });
const press = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

async function write(text: string) {
  fireEvent.change(await findField(), { target: { value: text } });
  await press("Send");
}


test("leak", async () => {
  await open();
  const list = within(await findList());
  await write("hi");
  // Waiting for the reply means that the screen is taken down after a full exchange.
  await list.findByText(/to see what I can do/);
  const real = globalThis.fetch;
  // Comes before `fetch` is wrapped, so requests made while the screen was still up aren't
  // counted.
  cleanup();
  const calls: string[] = [];
  // Notes the address and hands the request on, so whatever still runs gets real answers.
  globalThis.fetch = (async (u: string, i: object) => { calls.push(String(u)); return real(u, i); }) as never;
  // Real time, long enough for repeated requests at short intervals to show.
  await new Promise((r) => setTimeout(r, 3500));
  console.log("AFTER", calls);
  globalThis.fetch = real;
});
