/*
 * Calls a few functions and one component with little or no optional input and checks what comes
 * back. The plain calls share one table; the shared file and the list of models need steps of
 * their own. Sharing ends at a mock, whose recorded call shows which file would have been handed
 * to the device.
 */
import { render, screen } from "@testing-library/react";
import { SafeAreaInsetsContext } from "react-native-safe-area-context";
import { expect, test, vi } from "vitest";
import { screenPageStatus } from "#features/computer/page/screen-page.ts";
import { writeArtifactCacheFile } from "#features/messages/artifacts/artifact-cache.ts";
import { shareLocalFile } from "#features/messages/artifacts/share-artifact.ts";
import { speakerColorFor } from "#features/messages/presentation/speaker-color.ts";
import { ModelPickerList } from "#features/models/connections/picker/model-picker-list.tsx";
import { ringOnArrival, takeRingOnArrival } from "#features/thread/send/ring-on-arrival.ts";
import { files } from "#platform/device/files.ts";
import type { ShareFile } from "#platform/device/share.ts";

/* What the app calls with more than is needed, called with the least. */

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#ui/controls/use-header-inset.ts", () => ({ useHeaderHeightIfAny: () => 0 }));
/**
 * `vi.mock` is moved above the imports, so a mock that its factory uses has to be hoisted too.
 */
const shareFile = vi.hoisted(() => vi.fn<ShareFile>(async () => true));
vi.mock("#platform/device/share.ts", () => ({ shareFile }));

/**
 * An own property hides the prototype's `url`, so the page has no address to report. A bare
 * `Response` has status 200, the result expected below.
 */
const page = Object.defineProperty(new Response(), "url", { value: undefined });
/**
 * The ring is ordered at 0 and asked for at `ms`. The limit is inclusive: 10,000 still rings,
 * 10,001 does not.
 */
const ringFor = (ms: number) => {
  ringOnArrival("ada", 0);
  return takeRingOnArrival("ada", ms);
};

test.each<[string, () => unknown, unknown]>([
  ["a speaker's color", () => speakerColorFor([{ id: "b", color: "blue" }], [], "b"), "#2A92FE"],
  ["a page's status", () => screenPageStatus("https://a.test", async () => page), 200],
  ["a ring in time", () => ringFor(10_000), true],
  ["a ring too late", () => ringFor(10_001), false],
])("%s", async (_name, call, result) => {
  // `await` lets plain values and promises share the table.
  expect(await call()).toBe(result);
});

test("a file is shared by its address", async () => {
  const address = files.address(writeArtifactCacheFile("a", "text/plain", "AAAA"));
  await shareLocalFile(address, "text/plain", "Notes");
  // The copy is named after the title, with an ending that follows from the type: "Notes" and
  // "text/plain" give "Notes.txt".
  const [copy] = shareFile.mock.lastCall!;
  expect(copy).toMatch(/\/Notes\.txt$/);
  expect(await files.readBase64(copy)).toBe("AAAA");
});

const models = (props: { choices: [] | null; error?: string }) => (
  <SafeAreaInsetsContext value={{ top: 0, right: 0, bottom: 0, left: 0 }}>
    <ModelPickerList {...props} selectedKey="" onSelect={() => {}} />
  </SafeAreaInsetsContext>
);

test("a list of models waits for them, or says why there are none", () => {
  // `null` means that the choices are not there yet, so nothing may be said about matches; an
  // empty list is an answer, and gets the message.
  const { rerender } = render(models({ choices: null }));
  expect(screen.queryByText("No matching models")).toBeNull();
  rerender(models({ choices: null, error: "Could not load" }));
  expect(screen.getByText("Could not load")).toBeDefined();
  rerender(models({ choices: [] }));
  expect(screen.getByText("No matching models")).toBeDefined();
});
