import { act, render, screen } from "@testing-library/react";
import { Text } from "react-native";
import { expect, onTestFinished, test, vi } from "vitest";
import { darkTokens } from "#ui/theme/tokens.ts";
import { DIAGRAM_TIMEOUT_MS, MermaidDiagram } from "./mermaid-diagram.tsx";

vi.mock("#platform/media/locked-page.tsx", () => ({ LockedPage: () => <Text>page</Text> }));

const diagram = (source: string) => (
  <MermaidDiagram
    source={source}
    palette={darkTokens}
    colorScheme="dark"
    fallback={<Text>code</Text>}
  />
);

test("a page that never answers is given up, and another source starts anew", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { container, rerender } = render(diagram("a"));
  act(() => void vi.advanceTimersByTime(DIAGRAM_TIMEOUT_MS));
  expect(container.textContent).toBe("code");
  rerender(diagram("b"));
  expect(screen.queryByText("page")).toBeTruthy();
});

test("a diagram that kept the app from giving it up in time waits for a press", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { unmount } = render(diagram("endless"));
  vi.setSystemTime(Date.now() + 2 * DIAGRAM_TIMEOUT_MS);
  act(() => void vi.advanceTimersByTime(DIAGRAM_TIMEOUT_MS));
  unmount();
  render(diagram("endless"));
  expect(screen.queryByText("page")).toBeNull();
  act(() => screen.getByRole("button", { name: "Show Diagram" }).click());
  expect(screen.queryByText("page")).toBeTruthy();
});
