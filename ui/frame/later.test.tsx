import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { expect, onTestFinished, test, vi } from "vitest";
import { later } from "./later.tsx";

const Page = ({ name }: { name: string }) => <Text>Page of {name}</Text>;
const Waiting = ({ name }: { name: string }) => <Text>Wait, {name}</Text>;

test("what was preloaded stands there at once, and else something waits in its place", async () => {
  const Shown = later(async () => Page, Waiting);
  const { unmount } = render(<Shown name="Ada" />);
  expect(screen.getByText("Wait, Ada")).toBeDefined();
  await screen.findByText("Page of Ada");
  unmount();
  render(<Shown name="Bea" />);
  expect(screen.getByText("Page of Bea")).toBeDefined();
});

const offline = Object.assign(new Error("offline"), { name: "AsyncRequireError" });

test("a screen that could not be fetched says so, and is asked for again on a press", async () => {
  const Shown = later(vi.fn(async () => Page).mockRejectedValueOnce(offline));
  render(<Shown name="Ada" />);
  await screen.findByText("Could not reach the server");
  act(() => screen.getByRole("button", { name: "Try again" }).click());
  expect(await screen.findByText("Page of Ada")).toBeDefined();
});

test("a stand-in stays while its script can't be fetched, and gives way when it comes", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const load = vi.fn(async () => Page).mockRejectedValueOnce(offline);
  const Shown = later(load, Waiting);
  const { container } = render(<Shown name="Ada" />);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(container.textContent).toBe("Wait, Ada");
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(container.textContent).toBe("Page of Ada");
});
