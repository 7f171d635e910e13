/*
 * Checks that the gate shows the app in just one tab at a time, using a fake `onlyTab` in place of
 * the browser's locks. The gate keeps its state and its one claim at module level, so `open`
 * imports it afresh in each test, and `again` draws it a second time from the same modules.
 */
import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { beforeEach, expect, test, vi } from "vitest";

const takeOver = vi.fn(async () => true);

/** As in a page that was just loaded. */
async function open(claim: () => Promise<boolean>) {
  const { onlyTab } = await import("#platform/runtime/only-tab.ts");
  Object.assign(onlyTab, { claim, takeOver });
  const { OnlyTabGate } = await import("./only-tab-gate.tsx");
  const gate = (
    <OnlyTabGate>
      <Text>the app</Text>
    </OnlyTabGate>
  );
  const page = await act(async () => render(gate));
  return { ...page, again: () => act(async () => render(gate)) };
}

beforeEach(() => {
  vi.resetModules();
  takeOver.mockClear();
});

test("a second tab waits until the person wants the app there", async () => {
  await open(async () => false);
  expect(screen.getByRole("heading").textContent).toBe("Velmorix is open in another tab");
  const button = screen.getByRole("button", { name: "Use here" });
  // Both clicks come before the first takeover has settled, so the second finds its promise and
  // starts none.
  await act(async () => {
    button.click();
    button.click();
  });
  expect(await screen.findByText("the app")).toBeDefined();
  expect(takeOver).toHaveBeenCalledOnce();
});

test("a browser that can't tell its tabs apart runs the app", async () => {
  await open(() => Promise.reject(new TypeError("navigator.locks is undefined")));
  expect(screen.getByText("the app")).toBeDefined();
});

test("drawing everything anew after an error doesn't take this tab for another one", async () => {
  // A second claim would get `false` and put the notice in place of the app.
  const answers = [true, false];
  const { unmount, again } = await open(async () => answers.shift() ?? false);
  unmount();
  await again();
  expect(screen.getByText("the app")).toBeDefined();
});
