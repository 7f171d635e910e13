/*
 * Mounts small screens wrapped by `inOwnSpace` and checks which space they load in. The router
 * mock's `stack` is shared: its `params` play the address, and `blur` and `focus` play a chat that
 * covers the screen and goes away again. The selected space is shared state as well, so the first
 * two tests select one before they render.
 */
import { act, render, screen } from "@testing-library/react";
import { useState } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { answerRequests, json } from "#tests/network.ts";
import { stack } from "#tests/router.ts";
import { useLoad } from "../hooks/use-load.ts";
import { inOwnSpace } from "./own-space.tsx";

vi.mock("expo-router", () => import("#tests/router.ts"));

const BotScreen = inOwnSpace(() => {
  const { data } = useLoad(async () => `loaded in ${selectedSpaceId()}`);
  // Made once per mount, so the same text later proves that the screen stayed mounted while its
  // data loaded again.
  const [visit] = useState(() => crypto.randomUUID());
  return (
    <>
      <p>{data}</p>
      <output>{visit}</output>
    </>
  );
});

test("a screen loads in its own space again after a chat of another one, and keeps its state", async () => {
  await selectSpace("home");
  stack.params = { botId: "b" };
  render(<BotScreen />);
  await screen.findByText("loaded in home");
  expect(stack.params["spaceId"]).toBe("home");
  const visit = screen.getByRole("status").textContent;

  // The selection moves only while the screen is blurred, as when a chat of another space lies on
  // top.
  stack.blur();
  await act(() => selectSpace("work"));
  stack.focus();
  // Nothing here selects "home" a second time; regaining the focus has to do it.
  await vi.waitFor(() => expect(selectedSpaceId()).toBe("home"));
  await screen.findByText("loaded in home");
  expect(screen.getByRole("status").textContent).toBe(visit);
});

test("the address of a screen leads to its space", async () => {
  await selectSpace("work");
  stack.params = { botId: "b", spaceId: "home" };
  render(<BotScreen />);
  expect(await screen.findByText("loaded in home")).toBeDefined();
});

test("a space that doesn't exist leads back to the inbox, not to the sign-in", async () => {
  const noChats = { current: { bots: [], groups: [], botSections: [] }, spaces: [] };
  // Only requests that name a space get the 401. The others get an empty inbox, which tells a
  // missing space from an ended session.
  answerRequests(({ headers }) =>
    headers.has("x-tovela-space-id") ? json({}, { status: 401 }) : json(noChats),
  );
  onTestFinished(() => void vi.unstubAllGlobals());
  stack.params = { botId: "b", spaceId: "gone" };
  const Screen = inOwnSpace(() => useLoad(() => rpc("bots/get", { botId: "b" })).error ?? null);
  render(<Screen />);
  expect(await screen.findByRole("button", { name: "Return to inbox" })).toBeDefined();
});
