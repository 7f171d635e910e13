/*
 * Defines the blocks a message is made of, as one union told apart by `kind`. Parsing picks the
 * block by its `kind` and then applies only that block's rules, so an unknown kind fails. Larger
 * blocks have constants of their own, and the short ones are written within the union. Most rules
 * concern single fields; a chart is also checked as a whole, and a file loses a broken canvas
 * instead of failing.
 */
import { z } from "zod";
import { absentWhenInvalid } from "../checks.ts";
import { Id } from "../primitives.ts";
import { isRecord } from "../record.ts";
import {
  AppConnectBlock,
  AskBlock,
  CallRequestBlock,
  ChoiceBlock,
  ConnectBlock,
  ImportSetupBlock,
  McpApprovalBlock,
  SkillDraftBlock,
} from "./interactive-blocks.ts";
import { StoredToolCallRef, ToolCallRef } from "./tool-refs.ts";

/**
 * The message of the chart check spells this number out as "5,000", so change both together.
 */
export const MAX_CHART_DATA_ROWS = 5000;
export const CANVAS_TITLE_MAX_LENGTH = 120;
export const CANVAS_SUMMARY_MAX_LENGTH = 200;
/**
 * 2,097,152 bytes. No schema here applies this limit or the two for background tasks below; the
 * title in a task's block may have any length.
 */
export const CANVAS_MAX_BYTES = 2 * 1024 * 1024;
export const BACKGROUND_TASK_TITLE_MAX_LENGTH = 20;
export const BACKGROUND_TASK_LIMIT = 3;

/** Marks a file as a canvas: a document made of the versions of one artifact family. */
export const CanvasBlockMeta = z.object({
  title: z.string().min(1).max(CANVAS_TITLE_MAX_LENGTH),
  summary: z.string().min(1).max(CANVAS_SUMMARY_MAX_LENGTH).optional(),
  familyId: Id,
  version: z.int().min(1),
});
/**
 * The type has the same name as the schema, so one import serves both for parsing and for typing.
 */
export type CanvasBlockMeta = z.infer<typeof CanvasBlockMeta>;

/** Why one bot writes to another. */
export const BotMessageIntent = z.enum(["request", "result", "question", "status", "fyi"]);
export type BotMessageIntent = z.infer<typeof BotMessageIntent>;

export const BackgroundTaskStatus = z.enum([
  "queued",
  "running",
  "waiting",
  "completed",
  "failed",
  "cancelled",
]);
export type BackgroundTaskStatus = z.infer<typeof BackgroundTaskStatus>;

/**
 * Runs of the same step are one entry with a `count`, not repeated entries. A count of 0 is
 * refused, since a step that never ran has no place in the list.
 */
const StepsBlock = z.object({
  kind: z.literal("steps"),
  steps: z.array(
    z.object({
      label: z.string(),
      /** How many times in a row the step ran. */
      count: z.int().min(1),
      note: z.string().optional(),
      tool: StoredToolCallRef.optional(),
    }),
  ),
  durationMs: z.int().min(0).optional(),
  conclusion: z.string().optional(),
});

/**
 * `activity` is either true or absent. A false is refused, so test for its presence and leave the
 * key out for a reply.
 */
const ProgressBlock = z.object({
  kind: z.literal("progress"),
  text: z.string(),
  /** Present when the text tells of an activity, absent when it is the reply being written. */
  activity: z.literal(true).optional(),
  tool: ToolCallRef.optional(),
  /** Tools called while the text was still being written. */
  pendingToolNames: z.array(z.string()).optional(),
  pendingTools: z.array(StoredToolCallRef).optional(),
});

/**
 * `progress` and `result` are optional whatever the `status`, so a reader has to cope with a
 * completed block that has no result.
 */
const SubagentBlock = z.object({
  kind: z.literal("subagent"),
  agentId: z.string(),
  name: z.string(),
  task: z.string(),
  status: z.enum(["running", "completed", "failed"]),
  progress: z.string().optional(),
  result: z.string().optional(),
});

/**
 * The end states differ from those of a subagent: success is "finished" here and "completed"
 * there, so the two can't share a comparison.
 */
const CloudAgentBlock = z.object({
  kind: z.literal("cloud_agent"),
  agentId: z.string(),
  title: z.string(),
  status: z.enum(["running", "finished", "failed", "cancelled", "expired"]),
  url: z.string(),
  branch: z.string().optional(),
  prUrl: z.string().optional(),
  latestRunId: z.string().optional(),
});

/**
 * Takes anything, because a chart's `spec` is unchecked. What isn't a list counts as no rows.
 */
function rowCount(list: unknown): number {
  return Array.isArray(list) ? list.length : 0;
}

/** A chart may carry its rows beside its specification, within it, or within single marks. */
function chartRowCount(chart: { spec: Record<string, unknown>; data: unknown[] }): number {
  // Marks that aren't a list are treated as none, so an odd specification can't make the count
  // throw.
  const marks: unknown[] = Array.isArray(chart.spec["marks"]) ? chart.spec["marks"] : [];
  // The sum starts with the rows beside and directly within the specification, then adds those of
  // each mark. With 4990 rows in `data` and marks of 6 and 5 it is 4990 + 0 + 6 + 5 = 5001, one
  // too many. `isRecord` keeps marks such as null or 1 from being read as objects.
  return marks.reduce(
    (rows: number, mark) => rows + (isRecord(mark) ? rowCount(mark.data) : 0),
    chart.data.length + rowCount(chart.spec["data"]),
  );
}

/**
 * `max` limits only the rows in `data`. The refinement is needed for the total, since rows moved
 * into `spec` would otherwise escape the limit.
 */
const ChartBlock = z
  .object({
    kind: z.literal("chart"),
    name: z.string(),
    spec: z.record(z.string(), z.unknown()),
    data: z.array(z.unknown()).max(MAX_CHART_DATA_ROWS),
  })
  .refine(
    (chart) => chartRowCount(chart) <= MAX_CHART_DATA_ROWS,
    "Chart data exceeds the 5,000-row limit",
  );

/**
 * An empty `artifactId` is refused, while `mimeType` and `name` are plain strings and may be
 * empty.
 */
const ImageBlock = z.object({
  kind: z.literal("image"),
  imageHandling: z.literal("confirm").optional(),
  artifactId: Id,
  mimeType: z.string(),
  name: z.string(),
});

/**
 * A broken canvas is taken as absent, so the file can still be shown. `overwrite` then rebuilds
 * the block without the key, as `canvas: undefined` would still be a key of its own. Unlike
 * `transform`, it leaves an object schema, whose `shape` can still be read when the kinds are
 * listed.
 */
const FileBlock = z
  .object({
    kind: z.literal("file"),
    artifactId: Id,
    mimeType: z.string(),
    name: z.string(),
    size: z.int().min(0),
    canvas: absentWhenInvalid(CanvasBlockMeta),
  })
  .overwrite(({ canvas, ...file }) => (canvas ? { ...file, canvas } : file));

/**
 * `hop` may be absent or 0 here, whereas a handoff's starts at 1.
 */
const ChannelMessageBlock = z.object({
  kind: z.literal("channel_message"),
  provider: z.string(),
  transport: z.string().optional(),
  channelId: Id,
  fromAddress: z.string(),
  fromLabel: z.string(),
  text: z.string(),
  hop: z.int().min(0).optional(),
});

/**
 * `intent` is optional, so a reader needs a case for a message that gives none.
 */
const BotMessageReceivedBlock = z.object({
  kind: z.literal("bot_message_received"),
  fromBotId: Id,
  fromBotName: z.string(),
  text: z.string(),
  intent: BotMessageIntent.optional(),
  returnToMessageId: Id.optional(),
  hop: z.int().min(0).optional(),
});

/** One piece of a message's content. */
export const MessageBlock = z.discriminatedUnion("kind", [
  z.object({ kind: z.literal("text"), text: z.string() }),
  z.object({
    kind: z.literal("card"),
    lines: z.array(z.object({ k: z.string(), v: z.string() })),
  }),
  AskBlock,
  ChoiceBlock,
  AppConnectBlock,
  ConnectBlock,
  z.object({ kind: z.literal("computer"), state: z.string(), text: z.string() }),
  z.object({
    kind: z.literal("voice_call"),
    callId: z.string().optional(),
    title: z.string(),
    farewell: z.string(),
    durationSeconds: z.int().min(0).optional(),
  }),
  CallRequestBlock,
  z.object({ kind: z.literal("meta"), text: z.string() }),
  ProgressBlock,
  StepsBlock,
  SubagentBlock,
  z.object({
    kind: z.literal("child_bot"),
    botId: z.string(),
    name: z.string(),
    title: z.string().optional(),
    status: z.enum(["created", "archived", "deleted"]),
  }),
  z.object({
    kind: z.literal("background_task"),
    runId: Id,
    title: z.string(),
    status: BackgroundTaskStatus,
  }),
  CloudAgentBlock,
  SkillDraftBlock,
  ChartBlock,
  McpApprovalBlock,
  ImportSetupBlock,
  ImageBlock,
  FileBlock,
  z.object({
    kind: z.literal("handoff"),
    fromBotId: Id,
    toBotId: Id,
    text: z.string(),
    hop: z.int().min(1).optional(),
  }),
  ChannelMessageBlock,
  z.object({
    kind: z.literal("bot_message_sent"),
    toBotId: Id,
    toBotName: z.string(),
    text: z.string(),
    intent: BotMessageIntent.optional(),
  }),
  BotMessageReceivedBlock,
]);
/**
 * Derived from the union, so a block added there shows up here and in `MessageBlockOf` without
 * further edits.
 */
export type MessageBlock = z.infer<typeof MessageBlock>;

/** `MessageBlockOf<"ask">` is the ask block. */
export type MessageBlockOf<Kind extends MessageBlock["kind"]> = Extract<
  MessageBlock,
  { kind: Kind }
>;
