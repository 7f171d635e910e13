/*
 * Types into the real dialog and checks what reaches `onSubmit`, from trimming to cancelling.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { promptSectionName } from "./section-name.ts";
import { TextPromptHost } from "./text-prompt.tsx";

// The emoji takes two code units, so the cut at 60 would split it after 59 letters; the half left
// over is dropped. " Old " trims to the present name and submits nothing.
test.each([
  [" Work ", "Rename", ["Work"]],
  ["x".repeat(70), "Rename", ["x".repeat(60)]],
  [`${"x".repeat(59)}😀`, "Rename", ["x".repeat(59)]],
  [" Old ", "Rename", []],
  ["Work", "Not now", []],
])("%j and %j submit %j", async (typed, button, expected) => {
  const submitted: string[] = [];
  render(<TextPromptHost />);
  act(() =>
    promptSectionName({
      title: "Rename section",
      cancelLabel: "Not now",
      submitLabel: "Rename",
      defaultValue: "Old",
      onSubmit: (name) => void submitted.push(name),
    }),
  );
  await screen.findByText("Rename section");
  fireEvent.change(screen.getByDisplayValue("Old"), { target: { value: typed } });
  fireEvent.click(screen.getByRole("button", { name: button }));
  expect(submitted).toEqual(expected);
  expect(screen.queryByText("Rename section")).toBeNull();
});
