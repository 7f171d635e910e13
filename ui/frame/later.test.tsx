import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { expect, test, vi } from "vitest";
import { AppErrorBoundary } from "../overlays/error-boundary.tsx";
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

test("code that could not be fetched is asked for again on the next try", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const load = vi.fn(async () => Page).mockRejectedValueOnce(new Error("offline"));
  const Shown = later(load);
  render(
    <AppErrorBoundary>
      <Shown name="Ada" />
    </AppErrorBoundary>,
  );
  const tryAgain = await screen.findByRole("button", { name: "Try again" });
  act(() => tryAgain.click());
  await screen.findByText("Page of Ada");
  expect(load).toHaveBeenCalledTimes(2);
});
