import type { MessageBlock } from "#contract/messages/blocks.ts";
import { isRecord } from "#contract/record.ts";

/** Stands for the blocks of a message that are no blocks. It survives in a saved copy. */
const unreadable = { kind: "meta", text: "", isUnreadable: true } as const;

export const isUnreadable = (blocks: readonly MessageBlock[]): boolean =>
  blocks.some((block) => "isUnreadable" in block);

const isText = (value: unknown) => typeof value === "string";
const areRecords = (value: unknown) => Array.isArray(value) && value.every(isRecord);
/** Some servers write null for what is absent. */
const areRecordsIfAny = (value: unknown) => value == null || areRecords(value);

type FieldChecks = Record<string, (value: unknown) => boolean>;

/**
 * What the thread reads of all its messages, to order, fold and announce them. A fault in these fields
 * would fell the whole chat; one in any other is caught by the message's own row.
 */
const fieldChecks = new Map<unknown, FieldChecks>(
  Object.entries<FieldChecks>({
    text: { text: isText },
    progress: { text: isText },
    ask: { text: isText, actions: areRecordsIfAny },
    steps: { steps: areRecords },
    import_setup: { items: Array.isArray },
    child_bot: { name: isText },
    channel_message: { provider: isText, text: isText },
    voice_call: { title: isText, farewell: isText },
  }),
);

/** A kind that this client doesn't know is a block, too: whoever reads it passes over it. */
function isBlock(value: unknown): value is MessageBlock {
  if (!isRecord(value) || !isText(value["kind"])) return false;
  const checks = Object.entries(fieldChecks.get(value["kind"]) ?? {});
  return checks.every(([field, check]) => check(value[field]));
}

/** The same list when it can be read. */
export const readableBlocks = (blocks: unknown): MessageBlock[] =>
  Array.isArray(blocks) && blocks.every(isBlock) ? blocks : [unreadable];
