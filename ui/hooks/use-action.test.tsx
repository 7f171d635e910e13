/*
 * Checks `useAction` by holding work open while the focus or the session changes under it. The
 * router and the alerts are replaced, so that `stack` moves the focus and `alerts` holds what was
 * shown.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { clearSessionToken } from "#client/session/session.ts";
import { alerts } from "#tests/alerts.ts";
import { stack } from "#tests/router.ts";
import { useAction } from "./use-action.ts";

vi.mock("expo-router", () => import("#tests/router.ts"));
vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));

const refuse = () => Promise.reject(new Error("Not today"));
/**
 * The session is already another one when this fails, so `isSameSession()` gives false in the
 * `catch`.
 */
const changeSession = () => clearSessionToken().then(refuse);

test("one action runs at a time, and knows when its screen was left meanwhile", async () => {
  const { result } = renderHook(useAction);
  const call = Promise.withResolvers<void>();
  const seen: boolean[] = [];
  async function work(hasFocus: () => boolean) {
    await call.promise;
    seen.push(hasFocus());
  }
  // Both calls come before any render could disable a control. The second finds `running.current`
  // set and returns, so `seen` gets a single entry from here.
  act(() => void Promise.all([result.current.run(work), result.current.run(work)]));
  expect(result.current.isBusy).toBe(true);
  // The focus is back before the work goes on, yet each focus is noted as a new object, so
  // `hasFocus()` stays false for this run. The later run notes the new one and gives true.
  stack.blur();
  stack.focus();
  await act(async () => call.resolve());
  await act(() => result.current.run(work));
  expect(seen).toEqual([false, true]);
});

test("what is entered during another run follows it, in its order", async () => {
  const { result } = renderHook(useAction);
  const call = Promise.withResolvers<void>();
  const done: string[] = [];
  // All three wait for the same promise, so their order can only come from the queue.
  const work = (name: string) => () => call.promise.then(() => done.push(name));
  const all = [result.current.run(work("first"))];
  for (const name of ["second", "third"]) all.push(result.current.enqueue(work(name)));
  await act(() => (call.resolve(), Promise.all(all)));
  expect(done).toEqual(["first", "second", "third"]);
});

test("a failure is still to be read when what had to wait goes well", async () => {
  const { result } = renderHook(useAction);
  const { run, enqueue } = result.current;
  // `enqueue` clears the error when it is called, before `refuse` has failed, and not again at its
  // turn. That is why "Not today" outlasts the work that went well.
  await act(() => Promise.all([run(refuse), enqueue(async () => {})]));
  expect(result.current.error).toBe("Not today");
  await act(() => result.current.enqueue(async () => {}));
  expect(result.current.error).toBeUndefined();
});

test("a failure ends the action as a line or as an alert", async () => {
  const { result } = renderHook(useAction);
  await act(() => result.current.run(refuse));
  expect(result.current).toMatchObject({ isBusy: false, error: "Not today" });
  await act(() => result.current.run(refuse, { alert: "Could not save" }));
  // `run` has cleared the line from before, and with `alert` the failure doesn't set it again.
  expect(result.current).toMatchObject({ isBusy: false, error: undefined });
  expect(alerts).toMatchObject([{ title: "Could not save", message: "Not today" }]);
});

test("a failure that comes after a change of session is told only where it began", async () => {
  const { result } = renderHook(useAction);
  await act(() => result.current.run(changeSession));
  expect(result.current.error).toBe("Not today");
  // The first run kept the focus, which is enough to be told. This one loses both session and
  // focus, so its failure stays silent.
  await act(() => {
    const leaving = result.current.run(changeSession);
    stack.blur();
    return leaving;
  });
  expect(result.current.error).toBeUndefined();

  const signedOut = Object.assign(new Error("Unauthorized"), { status: 401 });
  const refused = () => clearSessionToken().then(() => Promise.reject(signedOut));
  await act(() => result.current.run(refused, { alert: "Could not save" }));
  expect(alerts).toEqual([]);
});

test("whoever has left the screen is told of a failure in an alert", async () => {
  const { result, unmount } = renderHook(useAction);
  const save = Promise.withResolvers<void>();
  let saving: Promise<void> | undefined;
  act(
    () =>
      void (saving = result.current.run(() => save.promise, { fallback: "Could not save bot" })),
  );
  // Unmounting ends the focus but not the session, so `tell` still runs and shows an alert, titled
  // with `fallback`.
  unmount();
  save.reject(new Error("Not today"));
  await saving;
  expect(alerts).toMatchObject([{ title: "Could not save bot", message: "Not today" }]);
});
