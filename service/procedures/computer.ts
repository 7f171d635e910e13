/*
 * Starts, stops and resets bots' computers, reports their status, and manages the lease by which
 * one person controls the screen. Nearly all calls begin with find, which loads the bot, its
 * computer and the caller's standing towards the current lease. Several bots may share one
 * computer, so state and lease live on the computer row, and the lease notes for which bot it was
 * taken. A lease is created by takeover, prolonged by heartbeat and cleared by release, stop,
 * reset, a fresh boot or a change of mode.
 */
import { setTimeout } from "node:timers/promises";
import { ORPCError } from "@orpc/server";
import type { ComputerStatus } from "#contract/computers/computer.ts";
import { canReleaseScreenLease, screenLeaseId } from "#shared/server/screen/screen-leases.ts";
import type { BotRow } from "../chats.ts";
import {
  computerIdOf,
  type ComputerRow,
  computersIn,
  emptyDesktop,
  leaseOf,
  stateOf,
} from "../computer/computers.ts";
import { screenPath } from "../computer/screen.ts";
import { botFor, type Context, ok, type Procedures, type Service } from "../context.ts";

/**
 * The length of a boot, before pace scales it.
 */
const BOOT_MS = 1500;
/** Each heartbeat of the person in control begins it anew. */
const LEASE_MS = 15 * 60_000;

const conflict = (message: string) => new ORPCError("CONFLICT", { message });

/** A bot's computer and who has control of it. A fault ordered for "screen address" leaves that null. */
export function computerProcedures(service: Service) {
  const { store, chats, threads, runner, faults, pace } = service;
  const computers = computersIn(store);

  function find({ input, context }: { input: { botId: string }; context: Context }) {
    const bot = botFor(service, context, input.botId);
    const computer = computers.of(bot);
    const lease = leaseOf(computer);
    // Compares the lease's id with the one this user would hold at the current fence.
    const isTheirs = canReleaseScreenLease(
      lease?.id,
      screenLeaseId(context.user.id, computer.fence),
    );
    // Narrower than isTheirs: a person who took the shared computer through another bot has no
    // ownLease here, though isTakenByOther is false as well.
    const ownLease = isTheirs && lease?.botId === bot.id ? lease : null;
    return { bot, computer, ownLease, isTakenByOther: !isTheirs };
  }

  const waitsForUser = ({ id }: BotRow) =>
    threads.runs.list().some(({ botId, status }) => botId === id && status === "waiting_takeover");

  function statusOf(call: Parameters<typeof find>[0]): ComputerStatus {
    const { bot, computer, ownLease } = find(call);
    const state = stateOf(computer);
    // Looks for another bot on the same computer whose run waits for a person, so that the client
    // can name who is keeping it busy.
    const busy = chats
      .inSpace(bot.spaceId)
      .bots.find(
        (each) => each !== bot && computerIdOf(each) === computer.id && waitsForUser(each),
      );
    // controlHolder reports anybody's lease, whereas the other control fields are filled in only
    // for the caller's own, so nobody sees another person's session id.
    return {
      botId: bot.id,
      mode: bot.computerMode,
      kind: "fake",
      state,
      controlHolder: leaseOf(computer) ? "user" : "none",
      controlBotId: ownLease?.botId ?? null,
      controlSessionId: ownLease?.id ?? null,
      controlExpiresAt: ownLease && new Date(ownLease.expiresAt).toISOString(),
      takeoverRequested: waitsForUser(bot),
      screenAvailable: state === "running",
      screenWidth: 1280,
      screenHeight: 800,
      homeRevision: String(computer.revision),
      busyBotName: busy?.name ?? null,
      busyBotId: busy?.id ?? null,
      takeoverPausesRun: true,
      canUpdate: !computer.isUpToDate,
      terminalAvailable: false,
    };
  }

  // The changes come last, so a caller can override these defaults. Without them the desktop is
  // left as it was.
  const start = (computer: ComputerRow, changes?: Partial<ComputerRow>) =>
    computers.change(computer, {
      state: "running",
      readyAt: Date.now() + BOOT_MS * pace,
      lease: null,
      ...changes,
    });

  return {
    bots: {
      setComputer({ input, context }) {
        const { bot, computer, ownLease } = find({ input, context });
        // Done while the computer from before the change is at hand, since another mode may give
        // the bot a different computer.
        if (ownLease) computers.change(computer, { lease: null });
        return chats.toBot(chats.bots.save({ ...bot, computerMode: input.mode }), context.user);
      },
    },
    computer: {
      status: statusOf,
      async boot(call) {
        const { computer } = find(call);
        // A second boot call joins the one under way and waits for its readyAt instead of starting
        // again.
        const isUp = ["running", "booting"].includes(stateOf(computer));
        const { readyAt } = isUp ? computer : start(computer);
        // A loop, because a timer may fire slightly before the time asked for. The status is read
        // afresh afterwards, as the computer may have been stopped during the wait.
        while (Date.now() < readyAt) await setTimeout(readyAt - Date.now());
        return statusOf(call);
      },
      stop(call) {
        computers.change(find(call).computer, { state: "stopped", readyAt: 0, lease: null });
        return statusOf(call);
      },
      reset(call) {
        const { computer } = find(call);
        // The raised revision reaches clients as homeRevision, which shows them that the home was
        // replaced.
        start(computer, { desktop: emptyDesktop, revision: computer.revision + 1 });
        return statusOf(call);
      },
      screenUrl(call) {
        const { bot, computer, ownLease } = find(call);
        // The fault is taken only if the computer is running, so asking about a stopped one
        // doesn't use it up.
        if (stateOf(computer) !== "running" || faults.take("screen address")) return { url: null };
        const mode = ownLease ? "control" : "view";
        return {
          url: call.context.origin + screenPath(computer, mode),
          connection: { botId: bot.id, mode, controlSessionId: ownLease?.id ?? null },
        };
      },
      takeover(call) {
        const { bot, computer, isTakenByOther } = find(call);
        if (stateOf(computer) !== "running") throw conflict("The computer is not running.");
        if (isTakenByOther) throw conflict("Somebody else has control of this computer.");
        // Every takeover gets a new number, even by the same person. From fence 4 the id is built
        // with 5, so an id from the earlier takeover no longer matches.
        const fence = computer.fence + 1;
        const id = screenLeaseId(call.context.user.id, fence);
        const lease = { id, botId: bot.id, expiresAt: Date.now() + LEASE_MS };
        // Saved together, because find rebuilds the id from the stored fence and would not
        // recognise the lease otherwise.
        computers.change(computer, { fence, lease });
        const expiresAt = new Date(lease.expiresAt).toISOString();
        return { leaseId: id, expiresAt, controlSessionId: id, controlExpiresAt: expiresAt };
      },
      release(call) {
        const { bot, computer, ownLease, isTakenByOther } = find(call);
        if (isTakenByOther) throw conflict("Somebody else has control of this computer.");
        // The runner is told even without a lease of one's own, so a run can be released by
        // someone who never took control.
        if (ownLease) computers.change(computer, { lease: null });
        runner.releaseComputer(bot.id, call.input.reason ?? "done");
        return ok;
      },
      heartbeat(call) {
        const { computer, ownLease } = find(call);
        const expiresAt = Date.now() + LEASE_MS;
        // Without an own lease nothing is prolonged, yet the answer is still ok. A heartbeat
        // therefore can't gain control or tell the client that it was lost.
        if (ownLease) computers.change(computer, { lease: { ...ownLease, expiresAt } });
        return ok;
      },
    },
  } satisfies Procedures;
}
