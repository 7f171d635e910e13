import { chatRpc } from "#client/chats/chat-rpc.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import type { ComputerMode } from "#contract/bots/bot.ts";
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import { SCREEN_URL_TIMEOUT_MS } from "#shared/computer/node-operations.ts";
import { COMPUTER_LIFECYCLE_TIMEOUT_MS } from "../computer-times.ts";

export type ComputerCalls = ReturnType<typeof computerCalls>;

export function computerCalls(botId: string) {
  const bot = { botId };
  /** A chat that is opened on top of the screen may select another space than the bot's. */
  const space = selectedSpaceId() ?? undefined;
  const patient = { timeoutMs: COMPUTER_LIFECYCLE_TIMEOUT_MS };

  return {
    status: () => chatRpc(space, "computer/status", bot),
    screenUrl: (signal: AbortSignal) =>
      chatRpc(space, "computer/screenUrl", bot, { signal, timeoutMs: SCREEN_URL_TIMEOUT_MS }),
    boot: () => chatRpc(space, "computer/boot", bot, patient),
    takeover: () => chatRpc(space, "computer/takeover", bot),
    release: (reason: ComputerReleaseReason | undefined) =>
      chatRpc(space, "computer/release", { botId, reason }),
    heartbeat: () => chatRpc(space, "computer/heartbeat", bot),
    setMode: (mode: ComputerMode) => chatRpc(space, "bots/setComputer", { botId, mode }, patient),
  };
}
