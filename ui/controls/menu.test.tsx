import { fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { MenuPicker } from "./menu.tsx";

const choices = [
  { key: "fast", label: "Fast" },
  { key: "choice:deep", label: "Deep" },
];

test("the picker shows the first choice for a value that it doesn't know, and checks none", () => {
  render(<MenuPicker label="Model" choices={choices} value="gone" onChange={() => {}} />);
  expect(screen.getByRole("button", { name: "Model" }).textContent).toContain("Fast");
  const entries = screen.getAllByRole("menuitemcheckbox", { hidden: true });
  expect(entries.map((entry) => entry.getAttribute("aria-checked"))).toEqual(["false", "false"]);
});

test("a choice reports its whole key", () => {
  HTMLElement.prototype.hidePopover = () => {}; // which this page lacks
  const onChange = vi.fn<(key: string) => void>();
  render(<MenuPicker label="Model" choices={choices} value="fast" onChange={onChange} />);
  fireEvent.click(screen.getByRole("menuitemcheckbox", { name: "Deep", hidden: true }));
  expect(onChange.mock.calls).toEqual([["choice:deep"]]);
});
