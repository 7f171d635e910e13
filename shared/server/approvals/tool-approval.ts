import type { RunTrigger } from "#contract/messages/runs.ts";
import {
  APPROVAL_EXEMPT_TOOLS,
  APPROVAL_REQUIRED_TOOLS,
  EXPLICIT_APPROVAL_TOOLS,
  NON_TAINTING_TOOLS,
  WEBHOOK_SAFE_TOOLS,
} from "./tool-sets.ts";

export const READ_VERB_PATTERN = /(^|_)(get|list|search|find|read)(_|$)/i;

const writeVerbs = [
  "accept|add|approve|archive|assign|buy|cancel|charge|checkout|close|commit|copy|create|delete",
  "deploy|disable|enable|execute|forward|grant|invite|link|mark|merge|modify|move|patch|pay|post",
  "publish|purchase|put|register|reject|remove|rename|replace|reply|reset|revoke|run|schedule|send",
  "set|share|start|stop|submit|subscribe|trigger|unassign|unlink|unsubscribe|update|upload|upsert",
  "write",
];
export const WRITE_VERB_PATTERN = new RegExp(`(^|_)(${writeVerbs.join("|")})(_|$)`, "i");

/** The second half of a name like "FIND_ROW_OR_MAKE_ONE" may change data under any verb. */
export const CHAINED_ACTION_PATTERN = /_(and|or|then)_/i;

/** What a tool server says of its tool; most say nothing. */
export type ReadOnlyHint = boolean | null | undefined;

/** The connector that a tool belongs to: the longest known kind that begins its name. */
export function connectorKindFromToolName(
  toolName: string,
  knownKinds: readonly string[] = [],
): string {
  const name = toolName.toLowerCase();
  let longest: string | undefined;
  for (const kind of knownKinds) {
    const begins = `${name}_`.startsWith(`${kind.toLowerCase()}_`);
    if (begins && kind.length > (longest?.length ?? -1)) longest = kind;
  }
  return longest ?? name.split("_", 1)[0]!;
}

/** A tool that neither says nor shows by its name that it only reads may change data. */
export function connectorToolRequiresApproval(toolName: string, readOnly: ReadOnlyHint): boolean {
  if (readOnly === false) return true;
  if (WRITE_VERB_PATTERN.test(toolName) || CHAINED_ACTION_PATTERN.test(toolName)) return true;
  return !READ_VERB_PATTERN.test(toolName);
}

export function toolRequiresExplicitApproval(toolName: string): boolean {
  return EXPLICIT_APPROVAL_TOOLS.has(toolName);
}

export function toolRequiresApproval(
  toolName: string,
  isConnectorTool: boolean,
  readOnly: ReadOnlyHint,
): boolean {
  if (APPROVAL_EXEMPT_TOOLS.has(toolName)) return false;
  if (toolRequiresExplicitApproval(toolName) || APPROVAL_REQUIRED_TOOLS.has(toolName)) return true;
  return isConnectorTool && connectorToolRequiresApproval(toolName, readOnly);
}

export function isOwnerStartedRun(trigger: RunTrigger, ownerFollowUp: boolean): boolean {
  if (trigger === "follow_up") return ownerFollowUp;
  return trigger === "user" || trigger === "call_end";
}

/** Whether a run needs an approval that nobody is there to give. */
export function unattendedTriggerToolRequiresApproval(
  trigger: RunTrigger,
  toolName: string,
  isConnectorTool: boolean,
  readOnly: ReadOnlyHint,
): boolean {
  if (trigger !== "webhook") return false;
  return isConnectorTool
    ? connectorToolRequiresApproval(toolName, readOnly)
    : !WEBHOOK_SAFE_TOOLS.has(toolName);
}

/** Whether the run has now read something that a stranger may have written to steer it. */
export function toolResultTaintsRun(toolName: string): boolean {
  return !NON_TAINTING_TOOLS.has(toolName);
}

export function connectorReadRequiresApproval(run: {
  tainted: boolean;
  connectorTrusted: boolean;
}): boolean {
  return run.tainted && !run.connectorTrusted;
}
