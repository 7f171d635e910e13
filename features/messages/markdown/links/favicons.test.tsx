/*
 * Runs useLinkFavicon in rendered hooks on a fake clock and counts how often the loader is called.
 * The site records outlive a single tile, so the cases mount tiles one after another and check
 * what a later one inherits: a known icon, a running cooldown or nothing.
 */
import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import {
  type LinkFaviconLoader,
  LinkFaviconsContext,
  LinkFaviconsPausedContext,
  useLinkFavicon,
} from "./favicons.ts";

beforeEach(() => void vi.useFakeTimers());

let servers = 0;

/** Each loader stands for another server, so that no test finds the icons of the one before. */
function show(load: LinkFaviconLoader["load"]) {
  const loader = { endpoint: `server ${++servers}`, load, globe: () => null };
  // The wrapper reads this when it renders, so a call to pause shows only after a rerender or in a
  // new tile.
  let isPaused = false;
  const wrapper = ({ children }: { children: ReactNode }) => (
    <LinkFaviconsContext value={loader}>
      <LinkFaviconsPausedContext value={isPaused}>{children}</LinkFaviconsPausedContext>
    </LinkFaviconsContext>
  );
  const tile = () => renderHook(() => useLinkFavicon("https://a.example/page"), { wrapper });
  return { tile, pause: (paused: boolean) => (isPaused = paused) };
}

/**
 * The async advance also lets promise callbacks run, so a wait of 0 is enough for a reply to
 * arrive.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test("a site's icon is loaded once for all its tiles, and not while a reply grows", async () => {
  const load = vi.fn(async () => ({ icon: "icon.png" }));
  const { tile, pause } = show(load);
  pause(true);
  const first = tile();
  await wait(0);
  expect(load).not.toHaveBeenCalled();
  pause(false);
  first.rerender();
  const second = tile();
  await wait(0);
  expect(load.mock.calls).toEqual([["https://a.example"]]);
  expect([first, second].map(({ result }) => result.current.icon)).toEqual([
    "icon.png",
    "icon.png",
  ]);

  // This stores null for the shared site. Null counts as known, so the tile mounted next doesn't
  // load again.
  act(() => first.result.current.unusable());
  expect(second.result.current.icon).toBeNull();
  tile();
  expect(load).toHaveBeenCalledTimes(1);
});

test("a server that is still looking is asked three times, then left alone for five minutes", async () => {
  const load = vi.fn(async () => ({ icon: null, retry: true }));
  const { tile } = show(load);
  tile();
  // Attempts run at 0, 10,000 and 20,000 ms. The third starts the cooldown, which has 260,000 ms
  // left after this wait.
  await wait(60_000);
  expect(load).toHaveBeenCalledTimes(3);
  tile();
  await wait(0);
  expect(load).toHaveBeenCalledTimes(3);
  await wait(300_000);
  tile();
  await wait(0);
  expect(load).toHaveBeenCalledTimes(4);
});

test("nobody is asked again for a tile that has gone, and the next one asks at once", async () => {
  const load = vi.fn(async () => ({ icon: null, retry: true }));
  const { tile } = show(load);
  const { unmount } = tile();
  await wait(0);
  // The last tile's cleanup clears the waiting retry without starting a cooldown.
  unmount();
  await wait(60_000);
  expect(load).toHaveBeenCalledTimes(1);
  tile();
  await wait(0);
  expect(load).toHaveBeenCalledTimes(2);
});

test("a failed load leaves the globe until the site has rested", async () => {
  const load = vi.fn(() => Promise.reject(new Error("offline")));
  const { tile } = show(load);
  expect(tile().result.current.icon).toBeNull();
  // One millisecond short of the 300,000 ms cooldown.
  await wait(299_999);
  tile();
  await wait(0);
  expect(load).toHaveBeenCalledTimes(1);
});
