import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { setTimeout as sleep } from "node:timers/promises";
import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { confirmIdentity } from "#client/account/account.ts";
import { signIn, signUp } from "#client/account/sign-in.ts";
import { rpc } from "#client/api/rpc.ts";
import { clearSpace } from "#client/session/space.ts";
import { answerAlert } from "#tests/alerts.ts";
import { answerNext } from "#tests/next-answer.ts";
import { stack } from "#tests/router.ts";
import { person, serviceForEachTest } from "#tests/service.ts";
import { ACCOUNT_SETTINGS } from "#ui/settings/settings-target.ts";
import { useVault } from "./use-vault.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();
const destination = { name: "key", auth: { type: "command" } } as const;
const value = "hunter2-hunter2";
const { password } = person;

async function openVault() {
  await rpc("vault/put", { destination, value });
  const hook = renderHook(() => useVault(ACCOUNT_SETTINGS));
  await waitFor(() => expect(hook.result.current.credentials.data).toHaveLength(2));
  return hook;
}

test("a secret that arrives after the screen was left is not shown", async () => {
  const { result } = await openVault();
  await confirmIdentity({ password });
  await act(async () => {
    const revealing = result.current.reveal("key");
    stack.blur();
    await revealing;
  });
  expect(result.current.revealed).toBeUndefined();
  stack.focus();
  await act(() => result.current.reveal("key"));
  expect(result.current.revealed).toEqual({ name: "key", secret: { value } });
});

test("the vault stays open for five minutes after the person has confirmed who they are", async () => {
  await rpc("vault/put", { destination, value });
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  await confirmIdentity({ password });
  vi.setSystemTime(Date.now() + 4 * 60_000);
  expect(await rpc("vault/reveal", { name: "key" })).toEqual({ value });
  vi.setSystemTime(Date.now() + 2 * 60_000);
  await expect(rpc("vault/reveal", { name: "key" })).rejects.toMatchObject({ status: 403 });
});

test("a screen that goes away gives its question up", async () => {
  const { result, unmount } = await openVault();
  let revealing = Promise.resolve();
  act(() => void (revealing = result.current.reveal("key")));
  await waitFor(() => expect(result.current.identityDialog).not.toBeNull());
  unmount();
  await expect(revealing).resolves.toBeUndefined();
});

test("a refused removal keeps the credential, and a slow list doesn't bring one back", async () => {
  const { result } = await openVault();
  const names = () => result.current.credentials.data?.map(({ name }) => name);
  await service.fault({ procedure: "vault/remove", status: 403, message: "Not here" });
  void result.current.remove("key");
  await answerAlert("Remove key?", "Remove");
  await waitFor(() => expect(result.current.action.error).toBe("Not here"));
  expect(names()).toContain("key");

  const stale = result.current.credentials.data;
  const late = Promise.withResolvers();
  const asked = answerNext("vault/list", late.promise);
  void result.current.credentials.reload();
  await asked;
  void result.current.remove("key");
  await answerAlert("Remove key?", "Remove");
  await waitFor(() => expect(names()).toEqual(["Old printer"]));
  late.resolve(stale);
  await act(() => sleep(50));
  expect(names()).toEqual(["Old printer"]);
});

const reveal = () => rpc("vault/reveal", { name: "key" });

test("the service keeps a secret encrypted, for its owner's confirmed session alone", async () => {
  await rpc("vault/put", { destination, value });
  expect(JSON.stringify(await rpc("vault/list"))).not.toContain("sealed");
  await service.stop();
  for (const file of readdirSync(service.folder)) {
    expect(readFileSync(join(service.folder, file), "latin1")).not.toContain(value);
  }
  await service.start();
  await confirmIdentity({ password });
  expect(await reveal()).toEqual({ value });

  await signIn(person.email, password);
  await expect(reveal()).rejects.toMatchObject({ code: "IDENTITY_CONFIRMATION_REQUIRED" });
  await clearSpace();
  await signUp("eve@example.com", password, "Eve");
  await confirmIdentity({ password });
  await expect(reveal()).rejects.toMatchObject({ status: 404 });
});

test("a space's vault is its own, and goes when the space follows the account again", async () => {
  await rpc("spaceSettings/setOverride", { setting: "credentials", enabled: true });
  await rpc("vault/put", { scope: "space", destination, value });
  expect(await rpc("vault/list", { scope: "account" })).toMatchObject([{ auth: null }]);
  await rpc("spaceSettings/setOverride", { setting: "credentials", enabled: false });
  expect(await rpc("vault/list", { scope: "space" })).toEqual([]);
});
