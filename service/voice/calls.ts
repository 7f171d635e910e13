import { randomUUID } from "node:crypto";
import { isFarewell } from "#shared/voice/farewell.ts";
import { think, type Turn } from "../agent/steps.ts";
import type { Threads, Thread } from "../threads.ts";

const FAREWELL = "Goodbye, talk soon!";

/** What a message that was spoken in a hands-free call adds to itself and to its run. */
export function callTurn(threads: Threads, thread: Thread, callId: string, text: string) {
  function* sayGoodbye(): Turn {
    yield* think();
    endCall(threads, thread, callId, FAREWELL);
  }
  const runId = randomUUID();
  return {
    message: { callId, runId },
    run: { id: runId, ...(isFarewell(text) && { turn: sayGoodbye() }) },
  };
}

/** Closes the call's card in the thread. A call in which nothing was said leaves none. */
export function endCall(threads: Threads, thread: Thread, callId: string, farewell = "") {
  const said = threads.messagesOf(thread.id).filter((message) => message.callId === callId);
  if (!said[0] || said.some(({ blocks }) => blocks[0]?.kind === "voice_call")) return;
  const durationSeconds = Math.round((Date.now() - Date.parse(said[0].createdAt)) / 1000);
  threads.post(thread, {
    role: "bot",
    botId: thread.botIds[0],
    callId,
    blocks: [{ kind: "voice_call", callId, title: "", farewell, durationSeconds }],
  });
  threads.emit(thread, "thread.call.ended", { callId, farewell });
}
