/*
 * Draws a small component with a real React root and reads its text after each step. `flushSync`
 * finishes the urgent render at once, while the hook's transition is left for later, so the text
 * in between can be seen.
 */
import { act } from "@testing-library/react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { expect, test, vi } from "vitest";
import { useValueBehind } from "./use-value-behind.ts";

const Screen = ({ value, isShown }: { value: string[]; isShown: boolean }) =>
  useValueBehind(value, isShown);

test("a screen that is covered keeps what it shows, and takes news when there is time", async () => {
  // As in the app, where React leaves what isn't urgent for later. A test would do it at once.
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", false);
  const place = document.createElement("div");
  const root = createRoot(place);
  const draw = (value: string[], isShown: boolean) =>
    flushSync(() => root.render(<Screen value={value} isShown={isShown} />));

  draw([], true);
  const chats = ["chats"];
  draw(chats, true);
  expect(place.textContent).toBe("chats");
  draw(chats, false);
  expect(place.textContent).toBe("chats");
  // The new value is only handed to a transition, so the old text still stands right after this
  // draw and the new one has to be waited for.
  draw(["news"], false);
  expect(place.textContent).toBe("chats");
  await vi.waitFor(() => expect(place.textContent).toBe("news"));
  vi.unstubAllGlobals();
  act(() => root.unmount());
});
