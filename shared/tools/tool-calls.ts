/*
 * Cuts tool calls down to a storable reference and turns such references into something to
 * display. toolCallRef makes the reference, and describeToolCall later classifies it with the help
 * of the apps that toolAppsFromCatalog gathers. The classes are tried in a fixed order, because a
 * name may fit several of them, and a name that fits none is shown as unknown.
 */
import type { ToolCallRef } from "#contract/messages/tool-refs.ts";
import type { ConnectionCatalogItem } from "#contract/tools/connections.ts";
import { truncatePlainText } from "../text/plain-text.ts";
import { parseAction, type ToolAction, toolWords } from "./tool-action.ts";

export interface ToolApp {
  slug: string;
  name: string;
  logo: string | null;
}

/** Runs several actions of apps in one call. */
export const COMPOSIO_MULTI_EXECUTE_TOOL = "COMPOSIO_MULTI_EXECUTE_TOOL";

export const COMPOSIO_META_TOOLS = {
  COMPOSIO_SEARCH_TOOLS: "search_tools",
  [COMPOSIO_MULTI_EXECUTE_TOOL]: "multi_execute",
  COMPOSIO_MANAGE_CONNECTIONS: "manage_connections",
  COMPOSIO_REMOTE_WORKBENCH: "remote_workbench",
  COMPOSIO_REMOTE_BASH_TOOL: "remote_bash",
  COMPOSIO_GET_TOOL_SCHEMAS: "get_tool_schemas",
} as const;
export type ComposioMeta = (typeof COMPOSIO_META_TOOLS)[keyof typeof COMPOSIO_META_TOOLS];
/**
 * Unlike the object above, the map can be asked for any string and gives undefined for a strange
 * one.
 */
const composioMetaTools = new Map<string, ComposioMeta>(Object.entries(COMPOSIO_META_TOOLS));

export const BUILTIN_ACTIVITY_TOOLS = [
  "shell",
  "user_computer_shell",
  "read_file",
  "write_file",
  "list_files",
  "attach_file",
  "create_canvas",
  "open_path",
  "render_plot",
  "add_mcp_server",
  "computer_observe",
  "browser_navigate",
  "browser_snapshot",
  "browser_act",
  "computer_act",
  "run_subagent",
  "create_space",
  "list_fleet",
  "create_group",
  "update_group",
  "organize_bot",
  "set_child_instructions",
  "set_child_bot_model",
  "create_child_routine",
  "remember",
  "save_shared_memory",
  "web_search",
  "web_fetch",
  "skill_read",
  "skill_create",
  "skill_update",
  "skill_delete",
] as const;
export type BuiltinActivityTool = (typeof BUILTIN_ACTIVITY_TOOLS)[number];

/**
 * Compares exactly, so "Shell" is not a built-in tool.
 */
export function isBuiltinActivityTool(name: string): name is BuiltinActivityTool {
  return (BUILTIN_ACTIVITY_TOOLS as readonly string[]).includes(name);
}

/** `more` counts the further actions of the same call. */
export type ToolCallDisplay =
  | ({ kind: "app_action"; app: ToolApp; more: number } & ToolAction)
  | { kind: "app"; app: ToolApp; more: number }
  | { kind: "builtin"; tool: BuiltinActivityTool; detail?: string }
  | { kind: "composio"; meta: ComposioMeta }
  | ({ kind: "mcp"; server: string; tool: string } & Partial<ToolAction>)
  | { kind: "unknown"; name: string };

/**
 * One leading letter or digit and up to 199 more characters make 200 at most.
 */
const actionName = /^[A-Za-z0-9][A-Za-z0-9_-]{0,199}$/;

/** A tool call cut down to what messages may store, or nothing for a name that they may not. */
export function toolCallRef(
  toolName: string,
  call: { actions?: readonly string[] | undefined; detail?: string | undefined } = {},
): ToolCallRef | undefined {
  const name = toolName.trim();
  if (name === "" || name.length > 200) return undefined;
  // Trimming comes before the set, so that "A" and " A " count as one. Without a list of actions
  // the set is empty.
  const named = new Set(call.actions?.map((action) => action.trim()));
  // Unfit names are dropped before the cut to five, so they take no places from fit ones.
  const actions = [...named].filter((action) => actionName.test(action)).slice(0, 5);
  const detail = call.detail?.trim() ?? "";
  // Asks for 199 characters to leave room for the "…" within the limit of 200.
  const short = detail.length > 200 ? `${truncatePlainText(detail, 199)}…` : detail;
  // Empty parts are left out altogether instead of being stored as empty or undefined.
  return {
    name,
    ...(actions.length > 0 && { actions }),
    ...(short !== "" && { detail: short }),
  };
}

export function toolAppsFromCatalog(
  items: readonly Pick<ConnectionCatalogItem, "slug" | "name" | "logo">[],
): ToolApp[] {
  const apps = new Map<string, ToolApp>();
  for (const item of items) {
    const app = { slug: item.slug.trim(), name: item.name.trim(), logo: item.logo };
    if (app.slug === "" || app.name === "") continue;
    // Slugs that differ only in case are one app.
    const key = app.slug.toLowerCase();
    const kept = apps.get(key);
    // The first entry stays unless it lacks a logo that a later one has. Setting an existing key
    // keeps its place in the map, so the order is that of first appearance.
    if (kept === undefined || (!kept.logo && app.logo)) apps.set(key, app);
  }
  return [...apps.values()];
}

/** The app whose slug begins a tool's name, and the part of the name that says what it does. */
function splitAppTool(name: string, apps: readonly ToolApp[]) {
  const lowerCase = name.toLowerCase();
  let known: ToolApp | undefined;
  for (const app of apps) {
    // The longest slug wins whatever the order of the apps; an empty slug is never longer than
    // nothing and so never chosen.
    const isLonger = app.slug.length > (known?.slug.length ?? 0);
    // The underscore keeps "gmail" from claiming a name such as GMAILX_SEND.
    if (isLonger && lowerCase.startsWith(`${app.slug.toLowerCase()}_`)) known = app;
  }
  if (known !== undefined) return { app: known, rest: name.slice(known.slug.length + 1) };
  // An app that isn't in the list is read only from a name in capitals: LINEAR_CREATE_AN_ISSUE
  // gives the slug "linear" and the name "Linear". A lower-case name such as "frobnicate_it" is
  // not split.
  const [, prefix, rest] = /^([A-Z][A-Z0-9]*)_([A-Z0-9_]+)$/.exec(name) ?? [];
  if (prefix === undefined || rest === undefined) return undefined;
  const slug = prefix.toLowerCase();
  return { app: { slug, name: `${prefix.slice(0, 1)}${slug.slice(1)}`, logo: null }, rest };
}

function describeAppTool(name: string, apps: readonly ToolApp[]) {
  const tool = splitAppTool(name, apps);
  if (tool === undefined) return undefined;
  const { app, rest } = tool;
  // The app's own word is passed along so that its repetition in the rest isn't taken for an
  // unknown word.
  const action = parseAction(toolWords(rest), app.slug.toUpperCase());
  return action === undefined
    ? { kind: "app" as const, app, more: 0 }
    : { kind: "app_action" as const, app, ...action, more: 0 };
}

/** What people may read about a tool call; the texts for verbs and objects are the reader's. */
export function describeToolCall(tool: ToolCallRef, apps: readonly ToolApp[]): ToolCallDisplay {
  const name = tool.name.trim();
  // Blank actions go first, since the count of further actions is taken from this list.
  const actions = tool.actions?.filter((action) => action.trim() !== "") ?? [];
  // Only the first action is described. If it names no app, the tool's own name decides below.
  const action = actions[0] === undefined ? undefined : describeAppTool(actions[0], apps);
  if (action !== undefined) return { ...action, more: actions.length - 1 };
  // Stands before the search for apps, or an app with the slug "web" would claim "web_search".
  if (isBuiltinActivityTool(name)) {
    const detail = tool.detail?.trim();
    return { kind: "builtin", tool: name, ...(detail && { detail }) };
  }
  // Also has to come before that search: COMPOSIO_SEARCH_TOOLS fits the pattern in capitals and
  // would pass for an app called "Composio".
  const meta = composioMetaTools.get(name.toUpperCase());
  if (meta !== undefined) return { kind: "composio", meta };
  // The server ends at the first "__" that follows it, so mcp__a__b__c is the tool "b__c" of the
  // server "a". The lookahead refuses an empty server, as in mcp____b.
  const [, server, mcpTool] = /^mcp__(?!__)(.+?)__(.+)$/s.exec(name) ?? [];
  if (server !== undefined && mcpTool !== undefined) {
    // No word is ever empty, so "" skips none. Without an action the spread adds nothing, and verb
    // and object stay absent.
    return { kind: "mcp", server, tool: mcpTool, ...parseAction(toolWords(mcpTool), "") };
  }
  return describeAppTool(name, apps) ?? { kind: "unknown", name };
}

export function toolDisplayApp(display: ToolCallDisplay): ToolApp | undefined {
  return display.kind === "app" || display.kind === "app_action" ? display.app : undefined;
}

/** Steps written before tools were stored with them name their tool in the label alone. */
export function toolRefFromStepLabel(label: string): Pick<ToolCallRef, "name"> | undefined {
  // "Web search" becomes "web_search". The result is only shaped like a tool's name; whether such
  // a tool exists is not checked.
  const name = label.trim().toLowerCase().replaceAll(" ", "_");
  return /^[a-z0-9_-]+$/.test(name) ? { name } : undefined;
}
