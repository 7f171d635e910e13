/*
 * Words the question, the details and the status lines that go with an approval. approvalTitle
 * sends tools to toolTitle, which picks a template by what is known of the action, and looks up
 * all other kinds in a table. Every template goes through the translator that is handed in, or the
 * app's own if there is none. The texts are listed in APPROVAL_DISPLAY_MESSAGES too, so a new one
 * outside the two title tables has to be added there.
 */
import type { AskApproval } from "#contract/messages/interactive-blocks.ts";
import { t as translate, type Translate } from "#i18n/t.ts";
import { stuckWorkStatusMessages } from "#shared/runs/stuck-work.ts";
import { showSite } from "#shared/text/hidden-characters.ts";
import { APPROVAL_DETAIL_TEMPLATES, approvalDetailLines } from "#shared/tools/approval-details.ts";
import { ALLOW_FOR_CHAT_LABEL, describeApprovalTool } from "#shared/tools/approvals.ts";
import { type ToolApp, toolDisplayApp } from "#shared/tools/tool-calls.ts";
import { actionWords, type ActivityLabel } from "./tool-display.ts";

export const ALLOW_FOR_CHAT = ALLOW_FOR_CHAT_LABEL;
export const ALLOWED_FOR_CHAT = "Allowed for this chat";

const toolTitles = {
  action: "Allow {app} to {verb} {object}?",
  actionAndMore: "Allow {app} to {verb} {object} and {count} more?",
  actionOnTarget: "Allow {app} to {verb} {object}: {target}?",
  tool: "Allow {tool}?",
  toolAndMore: "Allow {tool} and {count} more?",
  toolOnTarget: "Allow {tool}: {target}?",
};

/** A title needs all of its values. A second one stands in where they are missing. */
const titles: Record<Exclude<AskApproval["kind"], "tool">, readonly [string, string?]> = {
  site: ["Allow access to {site}?"],
  user_computer: ["Run on your computer?"],
  create_space: ["Create space “{name}”?", "Create a space?"],
  delete_bot: ["Delete bot “{name}”?", "Delete this bot?"],
  archive_bot: ["Archive bot “{name}”?", "Archive this bot?"],
  agent_connection_approve: ["Approve connection with “{name}”?"],
  agent_connection_decline: ["Decline connection with “{name}”?"],
  fleet_create_group: ["Create group “{name}”?"],
  fleet_update_group: ["Update group “{name}”?"],
  fleet_set_model: ["Change the model of {name}?"],
  fleet_schedule_routine: ["Schedule “{routine}” for {name}?"],
  fleet_set_instructions: ["Replace the instructions of {name}?"],
};

/** All that this file gives to `t`. */
export const APPROVAL_DISPLAY_MESSAGES: readonly string[] = [
  ...Object.values(toolTitles),
  ...Object.values(titles).flatMap((texts) => texts.filter((text) => text !== undefined)),
  ...APPROVAL_DETAIL_TEMPLATES,
  ...stuckWorkStatusMessages(),
  ALLOW_FOR_CHAT,
  ALLOWED_FOR_CHAT,
];

export interface ApprovalTitle extends ActivityLabel {
  /** The tool's own name, where the title shows a friendlier one. */
  rawName?: string;
}

export function approvalTitle(
  approval: AskApproval,
  apps: readonly ToolApp[],
  t: Translate = translate,
): ApprovalTitle | undefined {
  if (approval.kind === "tool") return toolTitle(approval, apps, t);
  // Missing values become empty strings, so that one test below covers both missing and empty.
  const { site = "", name = "", subject = "" } = approval;
  const values = { site: site && showSite(site), name, routine: subject };
  // The empty list lets an unlisted kind fall through to no title instead of failing.
  const [title, general] = titles[approval.kind] ?? [];
  if (title === undefined) return undefined; // a kind of a newer server
  // Only values that the template names have to be there. "create_space" without a name fails on
  // {name} and becomes "Create a space?"; "user_computer" names none and is always complete.
  const isComplete = Object.entries(values).every(
    ([key, value]) => value !== "" || !title.includes(`{${key}}`),
  );
  if (isComplete) return { text: t(title, values) };
  // A kind without a general text, such as "site" with no site, gets no title at all.
  return general === undefined ? undefined : { text: t(general) };
}

function toolTitle(
  { tool, actionCount, target }: AskApproval,
  apps: readonly ToolApp[],
  t: Translate,
): ApprovalTitle | undefined {
  if (!tool) return undefined;
  const { display, more, rawName } = describeApprovalTool(tool, actionCount, apps);
  const app = toolDisplayApp(display);
  const isAction = display.kind === "app_action" || display.kind === "mcp";
  // Other kinds of display give an empty object, which leaves verb and object undefined.
  const { verb, object } = isAction ? display : {};
  // Both words are needed; with one alone the title falls back to the tool's name.
  const named = verb && object ? actionWords({ verb, object }, t) : undefined;
  const server = display.kind === "mcp" ? display.server : "";
  const values = {
    ...(named ?? { tool: app?.name ?? tool.actions?.[0] ?? tool.name }),
    app: app?.name ?? server,
    count: more,
    target: target ?? "",
  };
  // Both lists must keep the same order, as the choice below doesn't know which one it got.
  const [plain, andMore, onTarget] = named
    ? [toolTitles.action, toolTitles.actionAndMore, toolTitles.actionOnTarget]
    : [toolTitles.tool, toolTitles.toolAndMore, toolTitles.toolOnTarget];
  // Further actions outrank the target: with two more and a target, the title ends in "and 2
  // more?" and the target isn't named.
  const title = more > 0 ? andMore : target ? onTarget : plain;
  // app and rawName are left out, not set to undefined, when there is nothing to show.
  return { text: t(title, values), ...(app && { app }), ...(rawName && { rawName }) };
}

export function approvalDetail(
  approval: Pick<AskApproval, "kind">,
  detail?: string,
  rawName?: string,
  t: Translate = translate,
): string | undefined {
  // Lines with a text are shown word for word; only templates are translated.
  const lines = approvalDetailLines(approval.kind, detail, rawName).map((line) =>
    "text" in line ? line.text : t(line.template, line.values),
  );
  // No lines give undefined, not an empty string.
  return lines.length > 0 ? lines.join("\n") : undefined;
}

/**
 * Matching is exact: a status line that differs by one character is shown untranslated.
 */
const statusLines = new Set(stuckWorkStatusMessages());

/** System lines stand as the server wrote them, but for those that tell of stuck work. */
export const statusLineText = (text: string, t: Translate = translate): string =>
  statusLines.has(text) ? t(text) : text;
