import { setTimeout as sleep } from "node:timers/promises";
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { alerts } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { useWallet } from "./use-wallet.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

serviceForEachTest();

async function openWallet() {
  const { result } = renderHook(useWallet);
  await waitFor(() => expect(result.current.load.data).toBeDefined());
  return result;
}

test("a poll that was under way doesn't undo Cancel", async () => {
  const connecting = await rpc("paymentWallet/connect");
  const result = await openWallet();
  const late = Promise.withResolvers();
  await answerNext("paymentWallet/status", late.promise);
  await act(result.current.disconnect);
  late.resolve(connecting);
  await act(() => sleep(50));
  expect(result.current.load.data?.wallet.status).toBe("disconnected");
});

test("an address that is no web page is not opened, and the action fails", async () => {
  const result = await openWallet();
  const connecting = await rpc("paymentWallet/connect");
  void answerNext("paymentWallet/connect", { ...connecting, verificationUrl: "tel:123" });
  await act(result.current.connect);
  expect(alerts).toMatchObject([{ title: "Could not update wallet" }]);
  expect(result.current.load.data?.wallet.status).toBe("connecting");
});
