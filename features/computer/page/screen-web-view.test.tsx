/*
 * Renders the web view with a fake `RemotePage` that records its props and the scripts it is told
 * to run. The tests then play the page's part: they call the recorded `onMessage` and
 * `onLoadStart`, move a fake clock past the silence limit, and compare what the view passed on.
 * For the keyboard, the recorded script is run in a separate context.
 */
import { runInNewContext } from "node:vm";
import { act, render } from "@testing-library/react";
import { createRef, useImperativeHandle } from "react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { RemotePageHandle, RemotePageProps } from "#platform/media/remote-page.tsx";
import { computerKeyboardScript } from "../keyboard/keyboard-scripts.ts";
import { SCREEN_PAGE_SILENCE_MS, ScreenWebView } from "./screen-web-view.tsx";

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted too. Newest
 * entries go first, and the lists aren't emptied between tests: index 0 is the latest page or
 * script.
 */
const device = vi.hoisted(() => ({ pages: new Array<RemotePageProps>(), scripts: [""] }));

vi.mock("#platform/media/remote-page.tsx", () => ({
  RemotePage({ ref, ...page }: RemotePageProps) {
    // Without a dependency list this runs again after each render, so `pages[0]` holds the current
    // handlers and not those of the first render.
    useImperativeHandle(ref, () => {
      device.pages.unshift(page);
      return { run: (script) => void device.scripts.unshift(script) };
    });
    return null;
  },
}));

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

/**
 * The first address ends at 3,600,000 ms, an hour after the clock's start and far outside the swap
 * window of 900,000. That is why the second one doesn't replace it.
 */
const address = (id: number) =>
  `https://a.test/novnc/session/control/${id * 3_600_000}.key/a.html#tovelaConnection=${id}`;

const nothing = () => {};

/**
 * States and keyboard texts go into one list, so a text that wrongly gets through shows up in the
 * same comparison.
 */
function show() {
  const heard: unknown[] = [];
  const handle = createRef<RemotePageHandle>();
  const view = (url: string) => (
    <ScreenWebView
      url={url}
      interactive
      nativeKeyboard
      webViewRef={handle}
      onScreenState={(state) => heard.push(state)}
      onKeyboardMessage={(text) => heard.push(text)}
      onLoadStart={nothing}
      onError={nothing}
      onRendererLost={nothing}
    />
  );
  const { rerender } = render(view(address(1)));
  return { heard, handle, renew: () => rerender(view(address(2))) };
}

const report = (tovelaScreen: string, connectionId: string, sender = "https://a.test") =>
  device.pages[0]?.onMessage(JSON.stringify({ tovelaScreen, connectionId, mode: "view" }), sender);

// Three messages must be dropped: one from another host, one naming connection 2 while 1 is
// loaded, and one from another port, which is another origin. The wait at the end shows that
// "connected" also keeps the silence timer from reporting a failure.
test("only the loaded page is heard, and a renewed address leaves it loaded", () => {
  const { heard, renew } = show();
  renew();
  expect(device.pages[0]?.url).toBe(address(1));
  report("failed", "1", "https://b.test");
  report("failed", "2");
  device.pages[0]?.onMessage("ready", "https://a.test:8443");
  report("connected", "1");
  act(() => void vi.advanceTimersByTime(SCREEN_PAGE_SILENCE_MS));
  expect(heard).toEqual(["connected"]);
});

// "connecting" is passed on but doesn't count as a report, so the timer still ends in "failed".
test("a page that never gets beyond connecting has failed", () => {
  const { heard } = show();
  report("connecting", "1");
  act(() => void vi.advanceTimersByTime(SCREEN_PAGE_SILENCE_MS));
  expect(heard).toEqual(["connecting", "failed"]);
});

test("a page that gives way to a silent one has failed", () => {
  const { heard } = show();
  report("connected", "1");
  act(() => void vi.advanceTimersByTime(SCREEN_PAGE_SILENCE_MS));
  // A new load clears the earlier report and restarts the timer, so the old "connected" can't
  // vouch for the new page.
  act(() => device.pages[0]?.onLoadStart());
  act(() => void vi.advanceTimersByTime(SCREEN_PAGE_SILENCE_MS));
  expect(heard).toEqual(["connected", "failed"]);
});

function typedAt(origin: string) {
  const typed: unknown[] = [];
  const window = { tovelaComputerKeyboard: { run: (each: unknown) => typed.push(each) } };
  runInNewContext(device.scripts[0]!, { window, location: { origin } });
  return typed;
}

test("keys arrive unchanged at the screen's origin, and nowhere else", () => {
  // The text holds characters that can end a script or a string literal when they are put into
  // source code unescaped.
  const command = { type: "text", text: '</script>"\u2028\\' } as const;
  show().handle.current?.run(computerKeyboardScript(command));
  expect(typedAt("https://a.test")).toEqual([command]);
  expect(typedAt("https://b.test")).toEqual([]);
});
