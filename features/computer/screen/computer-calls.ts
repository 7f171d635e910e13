import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc, type RpcOptions } from "#client/api/rpc.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import type { ComputerMode } from "#contract/bots/bot.ts";
import type { ComputerReleaseReason } from "#contract/computers/computer.ts";
import { SCREEN_URL_TIMEOUT_MS } from "#shared/computer/node-operations.ts";
import { COMPUTER_LIFECYCLE_TIMEOUT_MS } from "../computer-times.ts";

export type ComputerCalls = ReturnType<typeof computerCalls>;

export function computerCalls(botId: string) {
  const bot = { botId };
  const spaceId = selectedSpaceId();

  /** A chat that is opened on top of the screen may select another space than the bot's. */
  async function inSpace(options: RpcOptions = {}): Promise<RpcOptions> {
    if (spaceId === null || spaceId === selectedSpaceId()) return options;
    return { ...options, requestContext: await captureApiRequestContext(spaceId) };
  }
  const patient = { timeoutMs: COMPUTER_LIFECYCLE_TIMEOUT_MS };

  return {
    status: async () => rpc("computer/status", bot, await inSpace()),
    screenUrl: async (signal: AbortSignal) =>
      rpc("computer/screenUrl", bot, await inSpace({ signal, timeoutMs: SCREEN_URL_TIMEOUT_MS })),
    boot: async () => rpc("computer/boot", bot, await inSpace(patient)),
    takeover: async () => rpc("computer/takeover", bot, await inSpace()),
    release: async (reason: ComputerReleaseReason | undefined) =>
      rpc("computer/release", { botId, reason }, await inSpace()),
    heartbeat: async () => rpc("computer/heartbeat", bot, await inSpace()),
    setMode: async (mode: ComputerMode) =>
      rpc("bots/setComputer", { botId, mode }, await inSpace(patient)),
  };
}
