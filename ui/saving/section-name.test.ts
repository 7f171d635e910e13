/*
 * Checks which name is submitted for what the browser's `prompt` returns: blank, unchanged and
 * dismissed input submits nothing.
 */
import { afterEach, expect, test, vi } from "vitest";
import { promptSectionName } from "./section-name.ts";

afterEach(() => vi.unstubAllGlobals());

test.each([
  [" Work ", ["Work"]],
  ["x".repeat(70), ["x".repeat(60)]],
  [`${"x".repeat(59)}😀`, ["x".repeat(59)]],
  [" Old ", []],
  ["  ", []],
  [null, []],
])("%j submits %j", (typed, expected) => {
  vi.stubGlobal("window", { prompt: () => typed });
  const submitted: string[] = [];
  promptSectionName({
    title: "Rename section",
    cancelLabel: "Cancel",
    submitLabel: "Save",
    defaultValue: "Old",
    onSubmit: (name) => void submitted.push(name),
  });
  // The emoji takes two UTF-16 units, 61 with the 59 before it, so a plain cut at 60 would split
  // it.
  expect(submitted).toEqual(expected);
});
