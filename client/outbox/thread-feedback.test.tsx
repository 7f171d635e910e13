/*
 * Checks when an unsent message leaves the chat on screen, and to which chat an error sticks. The
 * hook runs on the real outbox, over a mocked request and a disk that keeps nothing. The sending
 * tests make an entry with the hook's `sendAttempt` and hand it to `send`; two of them then
 * rerender with other numbers or nonces, as when the chat has got news. The outbox's list belongs
 * to its module and outlives a test, so it is emptied before each.
 */
import { act, renderHook } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { clearUnsentSends, configureUnsentSends, listUnsentSends } from "./outbox.ts";
import { type ThreadFeedback, useThreadFeedback } from "./thread-feedback.ts";

let nonce = 0;
const newNonce = () => `nonce-${(nonce += 1)}`;

const request = vi.fn<() => Promise<{ seq: number }>>();
beforeEach(() => {
  request.mockReset().mockResolvedValue({ seq: 7 });
  const scope = { apiBase: "a", spaceId: null, userId: "u", cacheSession: "c", generation: 1 };
  configureUnsentSends({
    request,
    serverReachable: () => true,
    scope: () => scope,
    disk: {
      admit: () => true,
      save() {},
      load: () => [],
      async hydrate() {},
      forget() {},
      clear() {},
    },
    errorText: () => "",
    notDelivered() {},
  });
  clearUnsentSends();
});

/**
 * The Set is built once, outside the callback: the hook's effects depend on its identity, so a new
 * one at each render would run them each time.
 */
const render = (threadKey: string, seqs: number[]) =>
  renderHook(
    (props: { threadKey: string; shown: Set<number> }) =>
      useThreadFeedback(props.threadKey, newNonce, props.shown),
    { initialProps: { threadKey, shown: new Set(seqs) } },
  );

const attempt = ({ sendAttempt }: ThreadFeedback, text: string) =>
  sendAttempt({
    originThreadKey: "bot",
    displayText: text,
    botTarget: "bot",
    reroutedToGroup: false,
    plan: resolveComposerSendPlan({ text, mentions: [], hasAttachments: false }),
    attachments: [],
  });

test("shows a message as sending until the chat shows the server's copy", async () => {
  const { result, rerender } = render("bot", [1]);
  await act(async () => {
    expect(await result.current.send(attempt(result.current, "hi"))).toBe(true);
  });
  expect(result.current.unsentSends).toMatchObject([{ state: "pending", acceptedSeq: 7 }]);
  rerender({ threadKey: "bot", shown: new Set([1, 7]) });
  expect(result.current.unsentSends).toEqual([]);
});

test("a message goes when the chat holds it, also when no answer came through", async () => {
  request.mockRejectedValueOnce(new Error("Request failed"));
  // `shown` stays at 1 and the failed request brought no number, so the nonce alone can make the
  // message go.
  const { result, rerender } = renderHook(
    (arrived: Set<string>) => useThreadFeedback("bot", newNonce, new Set([1]), arrived),
    { initialProps: new Set<string>() },
  );
  await act(() => result.current.send(attempt(result.current, "hi")));
  expect(result.current.unsentSends).toMatchObject([{ state: "failed" }]);
  rerender(new Set([`nonce-${nonce}`]));
  expect(result.current.unsentSends).toEqual([]);
  // The hook's filter would hide it anyway; this shows that the effect has taken it out of the
  // store too.
  expect(listUnsentSends()).toEqual([]);
});

test("a message can be taken back until its request begins", async () => {
  const { promise, resolve } = Promise.withResolvers<{ seq: number }>();
  request.mockReturnValueOnce(promise);
  const { result } = render("bot", [1]);
  const texts = () => result.current.unsentSends.map(({ payload }) => payload.displayText);
  await act(async () => {
    for (const text of ["one", "two"]) void result.current.send(attempt(result.current, text));
  });
  // Both are discarded, but the request of "one" has begun and is held open by the promise, so
  // only "two" goes.
  act(() => result.current.unsentSends.forEach(result.current.discard));
  expect(texts()).toEqual(["one"]);
  await act(async () => resolve({ seq: 2 }));
  expect(request).toHaveBeenCalledOnce();
});

test("an error belongs to the chat in which it happened", () => {
  const { result, rerender } = render("one", []);
  const setOldError = result.current.setError;
  act(() => setOldError("No"));
  expect(result.current.error).toBe("No");
  act(() => result.current.refreshed("another"));
  expect(result.current.error).toBe("No");
  rerender({ threadKey: "two", shown: new Set() });
  // The old setter is bound to "one" while the notice now belongs to "two", so the text is
  // dropped, and none of it waits there on the way back.
  act(() => setOldError("Too late"));
  expect(result.current.error).toBe("");
  rerender({ threadKey: "one", shown: new Set() });
  expect(result.current.error).toBe("");
});
