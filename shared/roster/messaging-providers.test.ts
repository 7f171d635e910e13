/*
 * Covers the names shown for providers and the choice between installing and linking.
 */
import { expect, test } from "vitest";
import { messagingConnectOptions, messagingProviderLabel } from "./messaging-providers.ts";

// Something must follow "telegram-" for the pattern to match, and an unknown transport falls back
// to the provider's name.
test.each([
  ["telegram-ada_bot", undefined, "Telegram (ada_bot)"],
  ["telegram-", undefined, "telegram-"],
  ["constructor", undefined, "constructor"],
  ["lark", "SMS", "Feishu"],
  ["sendblue", "SMS", "SMS"],
  ["sendblue", "pigeon", "iMessage"],
])("%s by %s is shown as %s", (provider, transport, label) => {
  expect(messagingProviderLabel(provider, transport)).toBe(label);
});

const options = (providers: string[], canInstallSlack: boolean) =>
  messagingConnectOptions(providers, canInstallSlack).map((one) => Object.values(one).join(" "));

// The set merges the repeated provider and appends "slack" when it can be installed.
test("Slack is installed where that is possible, else linked like the others", () => {
  expect(options(["whatsapp", "whatsapp"], true)).toEqual(["whatsapp link", "slack install"]);
  expect(options(["slack"], false)).toEqual(["slack link"]);
  expect(options([], false)).toEqual([]);
});
