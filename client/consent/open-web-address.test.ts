/*
 * Checks that a page the browser blocked opens on a second press, and that cancelling ends it
 * without another attempt.
 */
import { expect, test, vi } from "vitest";
import { PageBlockedError } from "#shared/net/openable.ts";
import { alerts } from "#tests/alerts.ts";
import { openWebAddress } from "./open-web-address.ts";

/**
 * Mock factories run before the imports of the file, so the function they use has to be hoisted
 * too.
 */
const browser = vi.hoisted(() => vi.fn<(address: string) => Promise<void>>());
vi.mock("#platform/device/links.ts", () => ({ openAddress: browser }));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

test.each([
  ["Open", true, 2],
  ["Cancel", false, 1],
])("a blocked page is offered again: %s", async (button, isOpen, attempts) => {
  browser.mockReset().mockRejectedValueOnce(new PageBlockedError()).mockResolvedValue();
  const opening = openWebAddress("https://example.com/sign-in?state=1");
  // The alert names the host alone, without path or query.
  await vi.waitFor(() => expect(alerts[0]?.message).toBe("example.com"));
  alerts[0]?.buttons.find(({ text }) => text === button)?.onPress?.();
  expect(await opening).toBe(isOpen);
  expect(browser).toHaveBeenCalledTimes(attempts);
});
