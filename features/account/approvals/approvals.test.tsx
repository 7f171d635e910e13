import { act, renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { rpc } from "#client/api/rpc.ts";
import { alerts } from "#tests/alerts.ts";
import { watchCalls } from "#tests/network.ts";
import { stack } from "#tests/router.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { ACCOUNT_SETTINGS, settingsTarget } from "#ui/settings/settings-target.ts";
import { useApprovalRules } from "./use-approval-rules.ts";
import { useApprovalSettings } from "./use-approval-settings.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const service = serviceForEachTest();

async function openSettings() {
  const hook = renderHook((target) => useApprovalSettings(target), {
    initialProps: ACCOUNT_SETTINGS,
  });
  await waitFor(() => expect(hook.result.current.ruleCount).toBe(3));
  return hook;
}

test("a mode shows at once, and goes back with an alert when the server refuses it", async () => {
  const { result } = await openSettings();
  await service.fault({ procedure: "autoReview/set", status: 403, message: "Not here" });
  await service.fault({ procedure: "autoReview/get", status: 403 }); // no reload puts it right
  act(() => void result.current.setMode("never"));
  expect(result.current).toMatchObject({ pending: true, settings: { mode: "never" } });
  await waitFor(() => expect(result.current.pending).toBe(false));
  expect(result.current.settings?.mode).toBe("ask");
  expect(alerts).toMatchObject([{ title: "Could not save that preference", message: "Not here" }]);
});

test("a mode that was stored although its answer got lost is loaded again", async () => {
  const { result } = await openSettings();
  await service.fault({ procedure: "autoReview/set", lost: true });
  act(() => void result.current.setMode("auto"));
  stack.blur();
  stack.focus();
  await waitFor(() => expect(alerts).toHaveLength(1));
  await waitFor(() => {
    expect(result.current).toMatchObject({ pending: false, settings: { mode: "auto" } });
  });
});

test("whoever comes back while a mode is being saved finds the new one", async () => {
  const { result, unmount } = await openSettings();
  await service.fault({ procedure: "autoReview/set", held: true });
  act(() => void result.current.setMode("never"));
  unmount();
  const reads = watchCalls(/autoReview\/get/);
  const again = await openSettings();
  expect(again.result.current).toMatchObject({ pending: true, settings: { mode: "never" } });
  expect(reads).toEqual([]); // the server would still answer with the old one
  await service.release();
  await waitFor(() => expect(again.result.current.pending).toBe(false));
  expect(again.result.current.settings?.mode).toBe("never");
});

test("a mode is being saved until its own answer comes, whatever a space saves meanwhile", async () => {
  const { result } = await openSettings();
  const space = renderHook(() => useApprovalSettings(settingsTarget(service.spaceId)));
  await waitFor(() => expect(space.result.current.settings).not.toBeNull());
  await service.fault({ procedure: "autoReview/set", held: true });
  act(() => void result.current.setMode("never"));
  await act(() => space.result.current.setMode("auto"));
  expect(space.result.current).toMatchObject({ pending: false, settings: { mode: "auto" } });
  expect(result.current).toMatchObject({ pending: true, settings: { mode: "never" } });
  await service.release();
  await waitFor(() => expect(result.current.pending).toBe(false));
});

test("the answer for the account doesn't land on a space that is shown meanwhile", async () => {
  const { result, rerender } = await openSettings();
  await service.fault({ procedure: "autoReview/get", held: true });
  act(() => void result.current.setMode("never"));
  rerender(settingsTarget(service.spaceId));
  await waitFor(() => expect(result.current.pending).toBe(false));
  expect(result.current.settings).toBeNull();
  await service.release();
  await waitFor(() => expect(result.current.settings).not.toBeNull());
  expect(result.current.settings?.mode).toBe("ask");
  expect((await rpc("autoReview/get", { scope: "account" })).mode).toBe("never");
});

test("what is chosen during another save counts too, and the last choice holds", async () => {
  const { result } = renderHook(() => useApprovalRules(ACCOUNT_SETTINGS));
  await waitFor(() => expect(result.current.rules.data).toHaveLength(3));
  const [first, second] = result.current.rules.data!;
  await service.fault({ procedure: "approvalRules/set", held: true });
  act(() => void result.current.setEffect(first!, "deny"));
  act(() => {
    void result.current.setEffect(first!, "always_allow");
    for (let press = 0; press < 2; press++) void result.current.remove(second!);
  });
  await service.release();
  await waitFor(() => expect(result.current.rules.data).toHaveLength(2));
  await waitFor(() => expect(result.current.saving.isBusy).toBe(false));
  expect(result.current).toMatchObject({
    saving: { error: undefined },
    rules: { data: [{ id: first!.id, effect: "always_allow" }, {}] },
  });
  expect(await rpc("approvalRules/list")).toEqual(result.current.rules.data);
});

test("a rule changes in its place, and stays when its removal is refused", async () => {
  const { result } = renderHook(() => useApprovalRules(ACCOUNT_SETTINGS));
  await waitFor(() => expect(result.current.rules.data).toHaveLength(3));
  const effects = () => result.current.rules.data?.map(({ effect }) => effect);
  const first = () => result.current.rules.data![0]!;
  await act(() => result.current.setEffect(first(), "deny"));
  await service.fault({ procedure: "approvalRules/remove", status: 403, message: "Not here" });
  await act(() => result.current.remove(first()));
  expect(result.current.saving.error).toBe("Not here");
  expect(effects()).toEqual(["deny", "deny", "require_approval"]);

  await act(() => result.current.remove(first()));
  expect(effects()).toEqual(["deny", "require_approval"]);
  expect(await rpc("approvalRules/list")).toEqual(result.current.rules.data);
});
