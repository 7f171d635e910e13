import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import { isRecord } from "#contract/record.ts";
import { t } from "#i18n/t.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { readableBlocks } from "#shared/thread/readable-message.ts";
import { reportMobileError } from "../monitoring/crash-monitoring.ts";

/** A list of records that have an id. */
export const isRows = (value: unknown): value is { id: string }[] =>
  Array.isArray(value) && value.every((row) => typeof asRecord(row)["id"] === "string");

const areRecordsIfAny = (value: unknown) =>
  value == null || (Array.isArray(value) && value.every(isRecord));

/** Whether home can lay out the chats of a space. What a single row holds is left to that row. */
export function hasChatLists(space: unknown): boolean {
  const { bots, groups, botSections } = asRecord(space);
  return [bots, groups, botSections].every(isRows);
}

export const areSpaces = (spaces: unknown): boolean => isRows(spaces) && spaces.every(hasChatLists);

/** A snapshot or a page in which each message can be read, if only as unreadable. Else nothing. */
export function usableThread(thread: unknown): object | undefined {
  const { threadId, messages, members, activeRuns } = asRecord(thread);
  const isUsable =
    typeof threadId === "string" &&
    isRows(messages) &&
    [members, activeRuns].every(areRecordsIfAny);
  return isUsable ? { ...asRecord(thread), messages: messages.map(readableMessage) } : undefined;
}

function readableMessage(message: object): object {
  const { blocks } = asRecord(message);
  const readable = readableBlocks(blocks);
  return readable === blocks ? message : { ...message, blocks: readable };
}

function usableNavigation(navigation: unknown): unknown {
  const { current, spaces } = asRecord(navigation);
  return hasChatLists(current) && areSpaces(spaces) ? navigation : undefined;
}

const usableRows = (rows: unknown) => (isRows(rows) ? rows : undefined);

/** The answers that home and chats are built on. */
const checks = new Map<ProcedureName, (output: unknown) => unknown>([
  ["threads/get", usableThread],
  ["threads/messages", usableThread],
  ["spaces/list", usableNavigation],
  ["bots/list", usableRows],
  ["groups/list", usableRows],
]);

/** An answer that no screen could be built on fails like any other call, so it is never saved. */
export function usableOutput(procedure: ProcedureName, output: unknown): unknown {
  const check = checks.get(procedure);
  if (!check) return output;
  const usable = check(output);
  if (usable !== undefined) return usable;
  reportMobileError(new Error(`Unusable answer to ${procedure}`), "rpc.transport");
  throw new Error(t("Something went wrong. Try again."));
}
