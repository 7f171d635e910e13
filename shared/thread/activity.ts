/*
 * Turns the events of one run into a small set of signals, and those signals into the single
 * activity that an avatar shows. The reducer changes nothing in place: it looks up the event's
 * type in a table of partial changes and lays the result over a copy of the old signals. When the
 * activity is read, background and status decide first. Only for a working run do the latest tool,
 * the composing flag and the thinking flag count, in that order.
 */
import type { ProductEvent } from "#contract/messages/events.ts";
import { isRecord } from "#contract/record.ts";
import { isBackgroundRunTrigger, isRunWaitingOnUser, isRunWorking } from "../runs/run-status.ts";
import { payloadText } from "./payload.ts";

/** What a bot's avatar shows. The higher number wins between a bot's runs. */
export const ACTIVITY_PRIORITIES = {
  computer: 8,
  writing: 7,
  reading: 6,
  thinking: 5,
  working: 4,
  waiting: 3,
  error: 2,
  idle: 1,
};
/**
 * Taken from the table's keys, so no activity can exist without a priority.
 */
export type LogoAvatarActivity = keyof typeof ACTIVITY_PRIORITIES;

/**
 * A tool that isn't listed here shows as plain "working".
 */
const toolFamilies = new Map<string, LogoAvatarActivity>([
  ["computer_observe", "computer"],
  ["computer_act", "computer"],
  ["browser_navigate", "computer"],
  ["browser_snapshot", "computer"],
  ["browser_act", "computer"],
  ["user_computer_shell", "computer"],
  ["shell", "computer"],
  ["open_path", "computer"],
  ["launch_app", "computer"],
  ["read_file", "reading"],
  ["web_fetch", "reading"],
  ["read_history", "reading"],
  ["skill_read", "reading"],
  ["write_file", "writing"],
]);

/** What the events of one run tell about it. */
export interface LogoAvatarSignals {
  botId: string;
  /**
   * While this is unset, events other than a start only move the cursor.
   */
  runId?: string;
  /** "idle" before any run. */
  status: string;
  /** The reply is being written. */
  composing: boolean;
  thinking: boolean;
  /** The calls under way, oldest first. */
  tools: { name: string; executionId: string }[];
  /** The last event applied. */
  cursor: number;
  /**
   * Such a run shows as idle whatever its status, even when it failed.
   */
  background: boolean;
}

export type ActivityEvent = Pick<ProductEvent, "threadId" | "seq" | "type"> &
  Partial<Pick<ProductEvent, "botId" | "runId" | "payload">>;

export function initialLogoAvatarSignals(botId: string): LogoAvatarSignals {
  const quiet = { composing: false, thinking: false, tools: [] };
  return { botId, status: "idle", ...quiet, cursor: -1, background: false };
}

/** Whether a piece of the reply came, rather than an activity line. */
function isReplyText(payload: NonNullable<ActivityEvent["payload"]>): boolean {
  // A delta goes before the text even when it is empty, as only null and undefined fall through.
  const text = payload["delta"] ?? payload["text"];
  const isReply = payload["streaming"] === true && payload["activity"] !== true;
  return isReply && typeof text === "string" && text.trim() !== "";
}

function thinkingChange(
  { status, tools }: LogoAvatarSignals,
  activity: unknown,
): Partial<LogoAvatarSignals> {
  const thinking = isRecord(activity) ? activity["thinking"] : undefined;
  // The empty change keeps the flags as they are: a value like "yes" neither starts nor ends the
  // thinking.
  if (typeof thinking !== "boolean" || !isRunWorking(status) || tools.length > 0) return {};
  // Composing has to end here because it is checked before thinking and would hide it. The end of
  // thinking leaves composing alone.
  return thinking ? { thinking, composing: false } : { thinking };
}

const quiet = { composing: false, thinking: false };

type SignalChange = (
  signals: LogoAvatarSignals,
  payload: NonNullable<ActivityEvent["payload"]>,
) => Partial<LogoAvatarSignals>;

/**
 * Open calls are dropped along with the flags, so a run that goes on after a takeover doesn't show
 * a tool from before it.
 */
const stopsWith =
  (status: string): SignalChange =>
  () => ({ ...quiet, tools: [], status });

/**
 * A new call passes through here as well, so an id that is called again moves to the end instead
 * of standing twice.
 */
const otherTools = ({ tools }: LogoAvatarSignals, executionId: unknown) =>
  tools.filter((tool) => tool.executionId !== executionId);

/** What the events of a run change in its signals. All others only move the cursor. */
const signalChanges = new Map<ActivityEvent["type"], SignalChange>([
  ["run.completed", stopsWith("completed")],
  ["run.cancelled", stopsWith("cancelled")],
  ["run.failed", stopsWith("failed")],
  ["run.waiting_input", stopsWith("waiting_input")],
  ["computer.takeover.requested", stopsWith("waiting_takeover")],
  ["computer.takeover.granted", stopsWith("waiting_takeover")],
  ["computer.takeover.released", stopsWith("queued")],
  [
    "agent.tool.called",
    (signals, { name, executionId }) =>
      typeof name === "string" && typeof executionId === "string"
        ? { ...quiet, tools: [...otherTools(signals, executionId), { name, executionId }] }
        : {},
  ],
  [
    "agent.tool.completed",
    (signals, { executionId }) => ({ thinking: false, tools: otherTools(signals, executionId) }),
  ],
  ["thread.message.created", (_signals, { role }) => (role === "bot" ? quiet : {})],
  [
    "thread.progress",
    (_signals, payload) => ({ thinking: false, composing: isReplyText(payload) }),
  ],
  ["thread.meta", (signals, { activity }) => thinkingChange(signals, activity)],
]);

/** The same signals when the event is another bot's or an old one. */
export function reduceLogoAvatarSignals(
  signals: LogoAvatarSignals,
  event: ActivityEvent,
): LogoAvatarSignals {
  const { botId, runId, seq: cursor } = event;
  if (botId !== signals.botId || cursor <= signals.cursor) return signals;
  // A start builds fresh signals, whichever run was followed before, so no tools or flags carry
  // over.
  if (event.type === "run.started") {
    const background = isBackgroundRunTrigger(payloadText(event.payload, "trigger"));
    return { ...initialLogoAvatarSignals(botId), runId, status: "running", cursor, background };
  }
  // Another run's event moves the cursor but touches nothing else. The result is still a new
  // object, which a caller comparing identity takes as a change.
  if (!signals.runId || runId !== signals.runId) return { ...signals, cursor };
  const change = signalChanges.get(event.type);
  // For a type outside the table the change is undefined, and spreading that adds nothing. The
  // cursor comes last so that no change can overwrite it.
  return { ...signals, ...change?.(signals, event.payload ?? {}), cursor };
}

export function logoAvatarActivity(signals: LogoAvatarSignals): LogoAvatarActivity {
  const { status, background, tools, composing, thinking } = signals;
  if (background) return "idle";
  const activity = logoAvatarStatusActivity(status);
  if (activity !== "working") return activity;
  // The newest open call decides: with read_file and then shell open it is "computer", and once
  // shell completes it is "reading" again.
  const tool = tools.at(-1);
  if (tool) return toolFamilies.get(tool.name) ?? "working";
  if (composing) return "writing";
  return thinking ? "thinking" : "working";
}

/** For a run of which only the status is known. */
export function logoAvatarStatusActivity(status?: string): LogoAvatarActivity {
  if (status === "failed") return "error";
  if (isRunWaitingOnUser(status)) return "waiting";
  return isRunWorking(status) ? "working" : "idle";
}
