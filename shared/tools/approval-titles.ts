/*
 * Reads the English title of an approval card back into a structured approval. approvalFromTitle
 * tries the fixed forms in table order, then the "Review before " prefix, whose remainder passes
 * through summaryApproval to toolApproval. Each of these steps gives undefined for text that it
 * can't read, so a title in no known form yields no approval at all.
 */
import type { AskApproval } from "#contract/messages/interactive-blocks.ts";
import { COMPOSIO_MULTI_EXECUTE_TOOL, toolCallRef } from "./tool-calls.ts";

/** A class for regular expressions: the characters that names in card titles escape. */
export const CARD_TITLE_ESCAPED_CHARACTERS = "[\\\\`*_\\[\\]<>~|]";

/**
 * The doubled backslashes make the pattern one literal backslash and one captured character of the
 * class.
 */
const escaped = new RegExp(`\\\\(${CARD_TITLE_ESCAPED_CHARACTERS})`, "g");

/**
 * "a\*b\c" becomes "a*b\c": the backslash before "c" stays, because "c" is not in the class.
 */
export function unescapeCardTitle(text: string): string {
  return text.replace(escaped, "$1");
}

/** The titles that the server writes in English, with the kind of approval that each asks for. */
const APPROVAL_TITLE_FORMS: readonly (readonly [RegExp, AskApproval["kind"]])[] = [
  [/^Run on your computer\?$/, "user_computer"],
  [/^Approve connection with “(?<name>[^]+)”\?$/, "agent_connection_approve"],
  [/^Decline connection with “(?<name>[^]+)”\?$/, "agent_connection_decline"],
  [/^Create space “(?<name>[^]*)”\?$/, "create_space"],
  [/^Create group “(?<name>[^]+)”\?$/, "fleet_create_group"],
  [/^Update group “(?<name>[^]+)”\?$/, "fleet_update_group"],
  [/^Change the model of (?<name>[^]+)\?$/, "fleet_set_model"],
  [/^Schedule “(?<subject>[^]+?)” for (?<name>[^]+)\?$/, "fleet_schedule_routine"],
  [/^Replace the instructions of (?<name>[^]+)\?$/, "fleet_set_instructions"],
];

/**
 * Without spaces in the class, prose such as "something else" is not taken for a tool.
 */
const toolName = /^[A-Za-z0-9][A-Za-z0-9_.:-]*$/;

/** "web_fetch → example.org", "GMAIL_SEND_EMAIL, SLACK_SEND_MESSAGE, …" */
function toolApproval(summary: string): AskApproval | undefined {
  // The first arrow splits, so "shell → x → y" has the target "x → y".
  const arrow = summary.indexOf(" → ");
  const target = arrow === -1 ? undefined : summary.slice(arrow + 3);
  const parts = (arrow === -1 ? summary : summary.slice(0, arrow)).split(", ");
  if (!parts.every((part) => part === "…" || toolName.test(part))) return undefined;
  const [name] = parts;
  // An empty target counts as none, which leaves web_fetch an ordinary tool.
  if (name !== undefined && name !== "…" && parts.length === 1) {
    if (name === "web_fetch" && target) return { kind: "site", site: target };
    return { kind: "tool", tool: { name }, ...(target && { target }) };
  }
  // A target goes with a single name only.
  if (target !== undefined) return undefined;
  const actions = parts.filter((part) => part !== "…");
  // toolCallRef keeps at most five distinct actions, while actionCount counts every part: "A_GET,
  // B_GET, …" gives two actions and the count 3.
  const tool = toolCallRef(COMPOSIO_MULTI_EXECUTE_TOOL, { actions });
  return { kind: "tool", ...(tool && { tool }), actionCount: parts.length };
}

function summaryApproval(summary: string): AskApproval | undefined {
  // The greedy group runs to the last bracket, so "(Ada (old))" gives "Ada (old)".
  const [isAboutBot, verb, name] = /^(delete|archive) bot(?: \(([^]+)\))?$/.exec(summary) ?? [];
  if (isAboutBot === undefined) return toolApproval(summary);
  const kind = verb === "delete" ? "delete_bot" : "archive_bot";
  return { kind, ...(name !== undefined && { name }) };
}

export function approvalFromTitle(title: string): AskApproval | undefined {
  for (const [form, kind] of APPROVAL_TITLE_FORMS) {
    const match = form.exec(title);
    if (!match) continue;
    // Forms without named groups leave `groups` undefined.
    const { name, subject } = match.groups ?? {};
    // The server writes the name of a new space without escapes.
    const read = kind === "create_space" ? String : unescapeCardTitle;
    return {
      kind,
      ...(name !== undefined && { name: read(name) }),
      ...(subject !== undefined && { subject: read(subject) }),
    };
  }
  const start = "Review before ";
  return title.startsWith(start) ? summaryApproval(title.slice(start.length)) : undefined;
}
