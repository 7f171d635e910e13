import { act, renderHook } from "@testing-library/react";
import { beforeEach, expect, test } from "vitest";
import { resolveComposerSendPlan } from "#shared/composer/send-plan.ts";
import { clearUnsentSends, configureUnsentSends } from "./outbox.ts";
import { useThreadFeedback } from "./thread-feedback.ts";

let nonce = 0;
const newNonce = () => `nonce-${(nonce += 1)}`;

beforeEach(() => {
  const scope = { apiBase: "a", spaceId: null, userId: "u", cacheSession: "c", generation: 1 };
  configureUnsentSends({
    request: async () => ({ seq: 7 }),
    serverReachable: () => true,
    scope: () => scope,
    disk: {
      admit: (entry) => entry,
      save() {},
      async prepareLoad() {},
      load: () => [],
      hydrate: async () => [],
      forget() {},
      clear() {},
    },
    errorText: () => "",
    notDelivered() {},
  });
  clearUnsentSends();
});

const render = (threadKey: string, seqs: number[]) =>
  renderHook(
    (props: { threadKey: string; shown: Set<number> }) =>
      useThreadFeedback(props.threadKey, newNonce, props.shown),
    { initialProps: { threadKey, shown: new Set(seqs) } },
  );

test("shows a message as sending until the chat shows the server's copy", async () => {
  const { result, rerender } = render("bot", [1]);
  await act(async () => {
    const entry = result.current.sendAttempt({
      originThreadKey: "bot",
      displayText: "hi",
      botTarget: "bot",
      reroutedToGroup: false,
      plan: resolveComposerSendPlan({ text: "hi", mentions: [], hasAttachments: false }),
      attachments: [],
    });
    expect(await result.current.send(entry)).toBe(true);
  });
  expect(result.current.unsentSends).toMatchObject([{ state: "pending", acceptedSeq: 7 }]);
  rerender({ threadKey: "bot", shown: new Set([1, 7]) });
  expect(result.current.unsentSends).toEqual([]);
});

test("an error belongs to the chat in which it happened", () => {
  const { result, rerender } = render("one", []);
  const setOldError = result.current.setError;
  act(() => setOldError("No"));
  expect(result.current.error).toBe("No");
  act(() => result.current.refreshed("another"));
  expect(result.current.error).toBe("No");
  rerender({ threadKey: "two", shown: new Set() });
  act(() => setOldError("Too late"));
  expect(result.current.error).toBe("");
  rerender({ threadKey: "one", shown: new Set() });
  expect(result.current.error).toBe("");
});
