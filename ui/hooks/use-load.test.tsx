/*
 * Checks which answers `useLoad` shows, drops or remembers. `open` renders the hook with a loader
 * that records each call, so that a test decides when a load is answered and in which order. Focus
 * is moved through `stack`, and the session ends through `clearSessionToken`.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import "#client/account/sign-out.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { stack } from "#tests/router.ts";
import { useAction } from "./use-action.ts";
import { type LoadOptions, useLoad } from "./use-load.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));

function open(initialProps: LoadOptions = {}) {
  const calls: (PromiseWithResolvers<string> & { signal: AbortSignal })[] = [];
  function load(signal: AbortSignal) {
    const call = { ...Promise.withResolvers<string>(), signal };
    calls.push(call);
    return call.promise;
  }
  // A new function in each render, which must not cause a load by itself.
  const hook = renderHook((options) => useLoad((signal) => load(signal), options), {
    initialProps,
  });
  const answer = (index: number, data: string) => act(async () => calls[index]!.resolve(data));
  return { ...hook, calls, answer };
}

test.each<[string, (screen: ReturnType<typeof open>) => unknown, string | undefined]>([
  ["a loss of focus", () => stack.blur(), undefined],
  ["a newer load", ({ result }) => void result.current.reload(), undefined],
  ["a local change", ({ result }) => result.current.set(() => "chosen"), "chosen"],
  ["a change of session", () => clearSessionToken(), undefined],
  ["a change of key", ({ rerender }) => rerender({ key: "other" }), undefined],
])("an answer is dropped after %s", async (_, overtake, shown) => {
  const screen = open();
  // Load 0 is still open when it is overtaken. Where a newer load begins, it stays unanswered, so
  // `data` can only come from the late answer or from `set`.
  await act(async () => overtake(screen));
  await screen.answer(0, "late");
  expect(screen.result.current.data).toBe(shown);
});

test("each focus loads, and a failure keeps the old data until a retry succeeds", async () => {
  const { result, calls, answer } = open({ fallback: "No luck" });
  await answer(0, "old");
  stack.blur();
  // Without the focus there is no loader, so this makes no call. The load of the next focus is
  // therefore `calls[1]`, and the count ends at 3.
  await act(() => result.current.reload());
  stack.focus();
  // An error without a text of its own is shown as `fallback`.
  await act(async () => calls[1]!.reject(new Error("")));
  expect(result.current).toMatchObject({ data: "old", error: "No luck" });
  act(() => result.current.retry());
  expect(result.current.error).toBeUndefined();
  await answer(2, "new");
  expect(result.current.data).toBe("new");
  expect(calls).toHaveLength(3);
});

test("what someone has left before it was done is seen where they went", async () => {
  const left = renderHook(useAction);
  const work = Promise.withResolvers<void>();
  let running: Promise<void> | undefined;
  act(() => void (running = left.result.current.run(() => work.promise)));
  left.unmount();
  const { result, answer } = open();
  await answer(0, "old");
  // The action ends after its screen is gone, which makes the open screen load a second time.
  await act(() => (work.resolve(), running));
  await answer(1, "new");
  expect(result.current.data).toBe("new");
});

test("a change of what is shown ends the complaint about a failed reload", async () => {
  const { result, calls, answer } = open();
  await act(async () => calls[0]!.reject(new Error("Offline")));
  // The change leaves `data` undefined, and then the error is kept. Further down there is data
  // after the change, so the error goes.
  act(() => result.current.set((last) => last));
  expect(result.current.error).toBe("Offline"); // there is nothing to show yet
  act(() => result.current.retry());
  await answer(1, "old");
  act(() => void result.current.reload());
  await act(async () => calls[2]!.reject(new Error("Offline")));
  expect(result.current).toMatchObject({ data: "old", error: "Offline" });
  act(() => result.current.set(() => "saved"));
  expect(result.current).toMatchObject({ data: "saved", error: undefined });
});

test("another key forgets the data, and a change meant for the old one has no effect", async () => {
  const { result, rerender, answer } = open({ key: "a" });
  await answer(0, "of a");
  // This `set` belongs to key "a". Called under "b" it neither drops the load that is under way
  // nor changes what is shown, so the answer "of b" still arrives.
  const { set } = result.current;
  rerender({ key: "b" });
  act(() => set(() => "saved for a"));
  expect(result.current.data).toBeUndefined();
  await answer(1, "of b");
  expect(result.current.data).toBe("of b");
});

test.each([
  ["once", 1],
  ["focus", 2],
  ["foreground", 3],
] as const)("%s: a second focus and a return to the app make %i loads", async (when, count) => {
  const { calls, answer } = open({ when });
  await answer(0, "first");
  // The first load has been answered by now. "once" adds nothing to it, "focus" adds one load for
  // the regained focus, and "foreground" adds another for the return to the app: 1, 2 and 3.
  stack.blur();
  stack.focus();
  document.dispatchEvent(new Event("visibilitychange"));
  expect(calls).toHaveLength(count);
});

test("a screen begins with what it remembers and still loads, but not in another session", async () => {
  const options = { when: "once", remember: "name" } as const;
  const first = open(options);
  await first.answer(0, "Ada");
  first.unmount();
  const second = open(options);
  // Remembered data doesn't count as loaded, so even "once" asks again, and the newer answer
  // replaces it.
  expect(second.result.current.data).toBe("Ada");
  await second.answer(0, "Ada Lovelace");
  expect(second.result.current.data).toBe("Ada Lovelace");
  second.unmount();
  await clearSessionToken();
  expect(open(options).result.current.data).toBeUndefined();
});

test("a save that ends after its screen was left shows on the next one, and on one that is open", async () => {
  const options = { when: "once", remember: "title" } as const;
  const first = open(options);
  await first.answer(0, "old");
  const { set } = first.result.current;
  first.unmount();
  const second = open(options);
  // The first screen is gone, so its `set` changes the remembered answer instead: "old" becomes
  // "old, then new". The open screen hears of that by its subscription, and one opened later
  // begins with it.
  act(() => set((last) => `${last}, then new`));
  expect(second.result.current.data).toBe("old, then new");
  expect(open(options).result.current.data).toBe("old, then new");
  await clearSessionToken();
  // The session that the first screen loaded in is over, so this change is not remembered and no
  // later screen begins with it.
  act(() => set(() => "of the last person"));
  expect(open(options).result.current.data).toBeUndefined();
});
