/*
 * Reads the details of an approval line by line and finds the wording that can be translated.
 * approvalDetailLines picks the templates for the kind, readLine tries them in order, and
 * matchTemplate extracts the values. A line that fits no template is passed on as plain text.
 */
import type { AskApproval } from "#contract/messages/interactive-blocks.ts";

export const CREATE_SPACE_APPROVAL_NOTE =
  "Bots, groups, chats, files, memory, and integrations in this space stay separate from other spaces.";

interface DetailTemplates {
  /**
   * Fixed wording has to stand before a placeholder that would take it too: after "To: {model}",
   * the line "To: Default model" would be read as a model of that name.
   */
  templates: readonly string[];
  /** The lines after these hold what someone has written. */
  lines: number;
}

/** The lines that the server writes in English; of two that match a line the first counts. */
export const APPROVAL_DETAIL_KINDS: Readonly<
  Partial<Record<AskApproval["kind"], DetailTemplates>>
> = {
  create_space: { templates: [CREATE_SPACE_APPROVAL_NOTE], lines: Infinity },
  fleet_create_group: { templates: ["Members: {names}"], lines: Infinity },
  fleet_update_group: {
    templates: ["Rename to “{name}”", "Add: {names}", "Remove: {names}"],
    lines: Infinity,
  },
  fleet_set_model: {
    templates: [
      "From: Default model",
      "To: Default model",
      "From: {model}",
      "To: {model}",
      "Thinking: Default",
      "Thinking: {level}",
    ],
    lines: Infinity,
  },
  fleet_schedule_routine: {
    templates: ["Runs at {when}", "Repeats {cron}, next at {when}", "Prompt: {prompt}"],
    lines: 2,
  },
  fleet_set_instructions: {
    templates: ["Old length: {count} characters", "New length: {count} characters"],
    lines: 2,
  },
};

/** Each is the key of its translation. */
export const APPROVAL_DETAIL_TEMPLATES: readonly string[] = Object.values(
  APPROVAL_DETAIL_KINDS,
).flatMap(({ templates }) => templates);

export type ApprovalDetailLine =
  | { template: string; values: Record<string, string> }
  | { text: string };

function matchTemplate(template: string, line: string): Record<string, string> | undefined {
  // Braces are left unescaped, because the next step looks for them to make named groups.
  const literal = template.replace(/[.?*+^$()[\]\\|]/g, "\\$&");
  // A value may be empty, and the first of two takes as much as it can: "Repeats {cron}, next at
  // {when}" splits at the last ", next at ".
  const form = new RegExp(`^${literal.replace(/\{(\w+)\}/g, "(?<$1>[^]*)")}$`);
  const match = form.exec(line);
  // A template without placeholders has no groups and gives {}, which still counts as a match;
  // only undefined means none.
  return match ? { ...match.groups } : undefined;
}

function readLine(line: string, templates: readonly string[]): ApprovalDetailLine {
  for (const template of templates) {
    const values = matchTemplate(template, line);
    if (values !== undefined) return { template, values };
  }
  return { text: line };
}

/** The lines of an approval card, those of the server's own making ready to be translated. */
export function approvalDetailLines(
  kind: AskApproval["kind"],
  detail: string | undefined,
  rawName?: string,
): ApprovalDetailLine[] {
  // Splitting an empty text would give one blank line, so it is caught here.
  const lines = detail ? detail.split("\n") : [];
  const known = APPROVAL_DETAIL_KINDS[kind];
  // With a limit of 2, indexes 0 and 1 are matched. A third line stays plain text even if it reads
  // "Runs at noon".
  const read = lines.map((line, index) =>
    readLine(line, known !== undefined && index < known.lines ? known.templates : []),
  );
  // The name goes on top unless a whole line already equals it; a line that merely contains it
  // doesn't count.
  return rawName && !lines.includes(rawName) ? [{ text: rawName }, ...read] : read;
}
