/*
 * Checks that a failed render leaves a working button, and that pressing it renders the children
 * again.
 */
import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { AppErrorBoundary } from "./error-boundary.tsx";

const tryAgain = () => fireEvent.click(screen.getByRole("button", { name: "Try again" }));

test("what fails while it is drawn is replaced by a way to try again", () => {
  // React logs errors even when a boundary catches them.
  vi.spyOn(console, "error").mockImplementation(() => {});
  let broken = true;
  const Screen = () => {
    if (broken) throw new Error("no such bot");
    return "Home";
  };
  const { container } = render(
    <AppErrorBoundary>
      <Screen />
    </AppErrorBoundary>,
  );
  // Still broken: the new try fails too and has to bring the button back.
  tryAgain();
  expect(container.textContent).toBe("Try again");
  broken = false;
  tryAgain();
  expect(container.textContent).toBe("Home");
});
