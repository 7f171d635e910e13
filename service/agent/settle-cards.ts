import type { MessageBlock } from "#contract/messages/blocks.ts";
import { mapChanged } from "#shared/thread/keep-identity.ts";
import { settleRunSubagents } from "#shared/thread/run-events.ts";
import { releasedTakeoverComputerBlocks } from "#shared/thread/takeover.ts";
import type { RunRow, Thread, Threads } from "../threads.ts";

export type FinalStatus = "cancelled" | "completed" | "failed";

/** When a run ends, no card may go on saying that it works or waits. */
export function settleCards(threads: Threads, thread: Thread, run: RunRow, status: FinalStatus) {
  for (const message of threads.messagesOf(thread.id)) {
    if (message.seq <= run.afterSeq) continue;
    const isOwn = message.runId === run.id;
    const released = isOwn ? releasedTakeoverComputerBlocks(message.blocks, "skipped") : null;
    const blocks = mapChanged<MessageBlock>(released ?? message.blocks, (block) => {
      if (block.kind === "background_task" && block.runId === run.id) return { ...block, status };
      const isLeft = isOwn && block.kind === "cloud_agent" && block.status === "running";
      return isLeft ? { ...block, status: "cancelled" } : block;
    });
    if (blocks !== message.blocks) threads.revise(thread, message, blocks);
  }
  if (status === "completed") return;

  // A subagent that was cut off has no message yet, and its card would go with the next snapshot.
  const subagents = threads
    .liveMessages(thread.id)
    .filter(({ id, runId }) => runId === run.id && id.startsWith("subagent:"));
  for (const { blocks } of settleRunSubagents(subagents, run.id)) {
    threads.post(thread, { role: "bot", botId: run.botId, runId: run.id, blocks });
  }
}
