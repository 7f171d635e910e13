import { randomBytes } from "node:crypto";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import type { BotRow } from "../chats.ts";
import type { Store } from "../store.ts";

/** All that there is on a computer's screen. */
export interface Desktop {
  notes: string;
  isHuman: boolean;
}

export interface Lease {
  /** A `screenLeaseId` of the user who has control. */
  id: string;
  botId: string;
  expiresAt: number;
}

export interface ComputerRow {
  /** That of the bot, or of the space whose bots share the computer. */
  id: string;
  /** Holds from `readyAt` on. Until then the computer boots. */
  state: ComputerStatus["state"];
  readyAt: number;
  lease: Lease | null;
  /** Counts the takeovers. */
  fence: number;
  revision: number;
  isUpToDate: boolean;
  /** Signs the addresses of the screen. */
  secret: string;
  desktop: Desktop;
}

export const emptyDesktop: Desktop = { notes: "", isHuman: false };

/** What changes with time alone is worked out when it is read, so that no timer has to be kept. */
export const stateOf = ({ state, readyAt }: ComputerRow) =>
  Date.now() < readyAt ? "booting" : state;

export const leaseOf = ({ lease }: ComputerRow) =>
  lease && lease.expiresAt > Date.now() ? lease : null;

export const computerIdOf = (bot: BotRow) => (bot.computerMode === "team" ? bot.spaceId : bot.id);

export function computersIn(store: Store) {
  const table = store.table<ComputerRow>("computers");
  const of = (bot: BotRow): ComputerRow =>
    table.get(computerIdOf(bot)) ??
    table.save({
      id: computerIdOf(bot),
      state: "stopped",
      readyAt: 0,
      lease: null,
      fence: 0,
      revision: 1,
      isUpToDate: false,
      secret: randomBytes(32).toString("hex"),
      desktop: emptyDesktop,
    });
  return {
    get: table.get,
    of,
    change: (computer: ComputerRow, changes: Partial<ComputerRow>) =>
      table.save({ ...computer, ...changes }),
  };
}
