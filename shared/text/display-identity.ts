/*
 * Puts labels in the user's language in place of names that aren't fit to be shown, in replies,
 * message blocks and events. For a reply, the procedure's path selects an entry in `results`,
 * which picks the matching rewriters from the records built for the given labels, and
 * `withOtherNames` applies them. Blocks and events skip that table and build their rewriter
 * directly. The table holds functions and not finished rewriters, because the labels are known
 * only at the call and may change with the language.
 */
import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { ProductEvent } from "#contract/messages/events.ts";
import type { IdentityLabels } from "./display-names.ts";
import { withOtherNames } from "./identity-source.ts";
import { block, type BlockLabels, fields, list, name, type Rewriter } from "./name-rewriters.ts";
import { type NamedRecords, namedRecords } from "./named-records.ts";

/**
 * For a reply that is the record itself. The name is looked up later, when the records for the
 * labels exist.
 */
const one = (record: keyof NamedRecords) => (records: NamedRecords) => records[record];
/**
 * For a reply that is a bare array of such records. One that wraps its arrays in an object needs
 * `fields` instead.
 */
const many = (record: keyof NamedRecords) => (records: NamedRecords) => list(records[record]);

/**
 * Gets the records of all kinds and returns the rewriter for one whole reply.
 */
type Naming = (records: NamedRecords) => Rewriter;

/** Which records each procedure answers with. */
const results: ReadonlyMap<string, Naming> = new Map<ProcedureName, Naming>([
  [
    "bootstrap",
    ({ bot, group, section, space, routine, thread }) =>
      fields({
        bots: list(bot),
        archivedBots: list(bot),
        groups: list(group),
        archivedGroups: list(group),
        botSections: list(section),
        spaces: list(space),
        routines: list(routine),
        thread,
      }),
  ],
  ["spaces/list", ({ space }) => fields({ current: space, spaces: list(space) })],
  ["spaces/create", one("space")],
  ["spaces/rename", one("space")],
  ["bots/list", many("bot")],
  ["bots/listArchived", many("bot")],
  ["bots/get", one("bot")],
  ["bots/create", one("bot")],
  ["bots/update", one("bot")],
  ["bots/duplicate", one("bot")],
  ["bots/restoreInstructions", one("bot")],
  ["bots/setComputer", one("bot")],
  ["groups/list", many("group")],
  ["groups/listArchived", many("group")],
  ["groups/get", one("group")],
  ["groups/create", one("group")],
  ["groups/update", one("group")],
  ["groups/duplicate", one("group")],
  ["botSections/list", many("section")],
  ["botSections/create", one("section")],
  ["botSections/update", one("section")],
  ["routines/list", many("routine")],
  ["routines/listForMentions", ({ routine }) => list(fields({ routines: list(routine) }))],
  ["routines/create", one("routine")],
  ["routines/update", one("routine")],
  ["threads/get", one("thread")],
  ["threads/messages", one("thread")],
  ["runs/list", ({ runRow }) => fields({ runs: list(runRow) })],
  ["search/query", ({ searchHit }) => fields({ hits: list(searchHit) })],
  [
    "messaging/status",
    ({ identity, channel, connection }) =>
      fields({
        identities: list(identity),
        channels: list(channel),
        connections: list(connection),
      }),
  ],
  ["messaging/identities/setBot", one("identity")],
  ["messaging/channels/list", many("channel")],
  ["messaging/channels/respond", one("channel")],
  ["messaging/connections/list", many("connection")],
  ["messaging/connections/respond", one("connection")],
  ["tickets/comments", many("ticketComment")],
  ["tickets/comment", one("ticketComment")],
  ["computer/status", one("computer")],
]);

/** The reply of a procedure, its path being its name split at "/", with names fit to be shown. */
export function displayIdentityResult<Result>(
  path: readonly string[],
  result: Result,
  labels: IdentityLabels,
): Result {
  // ["bots", "get"] is looked up as "bots/get". The entries are checked against `ProcedureName`,
  // but the map takes any text as a key, so a path needs no cast.
  const rewriter = results.get(path.join("/"));
  // A procedure without an entry gets its reply back untouched, as the same object. One that
  // starts to answer with names therefore needs an entry above, or they are shown as stored.
  return rewriter === undefined ? result : withOtherNames(result, rewriter(namedRecords(labels)));
}

/**
 * For callers of `displayMessageBlock` that pass no labels. The other two functions require
 * theirs.
 */
const englishLabels: BlockLabels = { bot: "Bot", member: "Member", subagent: "subagent" };

/**
 * Returns the type it was given, so a caller with one particular kind of block keeps that kind.
 */
export function displayMessageBlock<Block extends MessageBlock>(
  messageBlock: Block,
  labels: BlockLabels = englishLabels,
): Block {
  return withOtherNames(messageBlock, block(labels));
}

export function displayIdentityEvent(event: ProductEvent, labels: IdentityLabels): ProductEvent {
  const blocks = list(block(labels));
  // `name` in the payload is the subagent's in this type of event alone. Elsewhere it may mean
  // something different and has to stay as it is.
  const isSubagent = event.type === "thread.subagent";
  const payload = fields(isSubagent ? { blocks, name: name(labels.subagent) } : { blocks });
  // The event is a new object at each call, and the one passed in keeps its payload. Compare
  // payloads, not events, to see whether something was renamed.
  return { ...event, payload: withOtherNames(event.payload, payload) };
}
