/*
 * Checks how costs, update labels and the native version label read, including blank, missing and
 * invalid input.
 */
import { expect, test, vi } from "vitest";
import { t } from "#i18n/t.ts";
import { appInfo } from "#platform/runtime/app-info.ts";
import { appUpdates } from "#platform/runtime/updates.ts";
import { formatUpdateLabel, getAppVersionInfo } from "./app-version.ts";
import { formatCost } from "./usage-figures.ts";

// Has no build on purpose of the last test: the "42" there can come only from the installation.
vi.mock("#platform/runtime/configured-version.ts", () => ({
  configuredVersion: { version: "1.0.0" },
}));

test.each([
  [0, "$0.00"],
  [0.004, "<$0.01"],
  [1234.5, "$1,234.50"],
  [null, undefined],
])("a cost of %s reads %s", (usd, text) => {
  expect(formatCost(usd, "en-US")).toBe(text);
});

const runningId = "AB-CD1234-EF";
/**
 * Half past eleven at night, two hours behind UTC, is 01:30 on March 5 in UTC, which is the day
 * the label must show.
 */
const createdAt = new Date("2026-03-04T23:30:00-02:00");

// The last case has a blank channel and an invalid date, so both drop out of the label.
test.each([
  [{}, "Embedded"],
  [{ runningId, isEnabled: false }, "Embedded"],
  [{ runningId, channel: "beta", createdAt }, "beta abcd1234, 2026-03-05"],
  [{ runningId, channel: " ", createdAt: new Date("") }, "OTA abcd1234"],
])("the update %j reads %s", (update, label) => {
  const info = getAppVersionInfo(appInfo, { ...appUpdates, ...update });
  expect(formatUpdateLabel(info.update, t)).toBe(label);
});

test("the configured version stands in for one that the installation doesn't tell", () => {
  const installed = { ...appInfo, nativeApplicationVersion: " ", nativeBuildVersion: "42" };
  expect(getAppVersionInfo(installed).nativeLabel).toBe("1.0.0 (42)");
});
