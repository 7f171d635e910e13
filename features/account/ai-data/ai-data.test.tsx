import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { alerts, answerAlert } from "#tests/alerts.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { aiPrivacyLinks, groupAiRecipients } from "./ai-recipients.ts";
import { useAiConsent } from "./use-ai-consent.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest({ upTo: "space" });

test("services are grouped in a fixed order, and a policy is listed once", () => {
  const one = { key: "", name: "One", detail: "", allowed: false, privacyUrl: "https://a.test" };
  const recipients = [
    { ...one, use: "memory" as const },
    { ...one, use: "model" as const },
    { ...one, use: "model" as const, privacyUrl: "https://b.test" },
  ];
  expect(groupAiRecipients(recipients).map(({ use }) => use)).toEqual(["model", "memory"]);
  expect(aiPrivacyLinks(recipients).map(({ url }) => url)).toEqual([
    "https://a.test",
    "https://b.test",
  ]);
});

test("a permission is given and withdrawn only when the person confirms it", async () => {
  await service.fault({ procedure: "aiConsent/status", status: 404 });
  const { result } = renderHook(useAiConsent);
  await waitFor(() => expect(alerts[0]?.message).toMatch(/^Update your server/));
  await answerAlert("AI data sharing", "Retry");
  await waitFor(() => expect(result.current.status.data).toBeDefined());

  const model = () => result.current.status.data!.recipients[0]!;
  async function isAllowedAfter(change: Promise<void>, question: string, answer: string) {
    await answerAlert(question, answer);
    await act(() => change);
    return model().allowed;
  }
  const share = "Share data with Example Models?";
  expect(await isAllowedAfter(result.current.allow(model()), share, "Not now")).toBe(false);
  expect(await isAllowedAfter(result.current.allow(model()), share, "Allow")).toBe(true);
  const withdraw = "Withdraw all permissions?";
  expect(await isAllowedAfter(result.current.withdrawAll(), withdraw, "Cancel")).toBe(true);
  expect(await isAllowedAfter(result.current.withdrawAll(), withdraw, "Withdraw")).toBe(false);
});

test.each(["javascript:alert(1)", "tel:123", "tovela://account"])(
  "%s is no policy to open",
  async (url) => {
    const { result } = renderHook(useAiConsent);
    await act(() => result.current.openPolicy(url));
    expect(alerts).toMatchObject([{ title: "AI data sharing" }]);
  },
);
