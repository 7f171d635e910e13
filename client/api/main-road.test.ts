import { beforeEach, expect, test, vi } from "vitest";
import type { ProductEvent } from "#contract/messages/events.ts";
import { AiConsentBlocked } from "#shared/account/ai-consent.ts";
import { serviceForEachTest } from "#tests/service.ts";
import { promptAiConsent } from "../consent/prompt.ts";
import { selectSpace } from "../session/space.ts";
import { rpc } from "./rpc.ts";
import { subscribeThread } from "./thread-stream.ts";

vi.mock(import("../consent/prompt.ts"), () => ({
  promptAiConsent: vi.fn<() => Promise<boolean>>(),
}));

const service = serviceForEachTest({ upTo: "session", pace: 0.1 });

beforeEach(() => void vi.mocked(promptAiConsent).mockReset().mockResolvedValue(true));

async function openFirstChat() {
  const { current } = await rpc("spaces/list");
  await selectSpace(current.id);
  const target = { botId: current.bots[0]!.id };
  return { target, snapshot: await rpc("threads/get", target) };
}

test("a chat is followed without a gap, though the server goes down in a reply", async () => {
  const { target, snapshot } = await openFirstChat();
  const events: ProductEvent[] = [];
  const cursor = () => events.at(-1)?.seq ?? snapshot.cursor;
  const controller = new AbortController();
  const follow = (until: (event: ProductEvent) => void) =>
    subscribeThread(
      target,
      cursor(),
      (event) => {
        events.push(event);
        until(event);
      },
      controller.signal,
    );

  const broken = follow(() => {
    if (events.length === 3) void service.stop();
  }).catch(() => {});
  await rpc("threads/send", { ...target, text: "long", clientNonce: "1" });
  await broken;
  await service.start();

  const { seq } = await rpc("threads/send", { ...target, text: "hi", clientNonce: "2" });
  await follow(({ type }) => {
    if (type === "run.completed") controller.abort();
  });
  const seqs = events.map((event) => event.seq);
  expect(seqs).toEqual(seqs.map((_, index) => snapshot.cursor + 1 + index));
  expect(seqs).toContain(seq);
  expect((await rpc("threads/get", target)).cursor).toBe(cursor());
});

test("nothing is sent before the person has agreed, and two messages ask once", async () => {
  const { target } = await openFirstChat();
  const send = (clientNonce: string) => rpc("threads/send", { ...target, text: "hi", clientNonce });
  vi.mocked(promptAiConsent).mockResolvedValueOnce(false);
  await expect(send("1")).rejects.toBeInstanceOf(AiConsentBlocked);
  const [first, second] = await Promise.all([send("2"), send("3")]);
  expect(promptAiConsent).toHaveBeenCalledTimes(2);
  expect(await send("2")).toEqual(first);
  expect(second.seq).not.toBe(first.seq);
});
