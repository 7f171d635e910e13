/*
 * Names the built-in tools and handles the lists of those turned off for a bot. One constant array
 * feeds the zod enum, the type and the lookup set, so a tool is added in a single place. New lists
 * go through a schema that refuses unknown names, while stored lists go through
 * disabledBuiltinToolSet, which drops them silently.
 */
import { z } from "zod";

/**
 * Spread into FLEET_TOOL_NAMES and from there into BUILTIN_TOOL_NAMES, so a name added here must
 * not be repeated in either.
 */
export const FLEET_WRITE_TOOL_NAMES = [
  "create_group",
  "update_group",
  "organize_bot",
  "set_child_instructions",
  "set_child_bot_model",
  "create_child_routine",
] as const;

/** With these a bot manages the bots that it created. */
export const FLEET_TOOL_NAMES = ["list_fleet", ...FLEET_WRITE_TOOL_NAMES] as const;

/** The tools of the service itself, as against those of connected apps and tool servers. */
export const BUILTIN_TOOL_NAMES = [
  "computer_observe",
  "computer_act",
  "browser_navigate",
  "browser_snapshot",
  "browser_act",
  "list_files",
  "read_file",
  "write_file",
  "attach_file",
  "create_canvas",
  "shell",
  "user_computer_shell",
  "open_path",
  "launch_app",
  "request_takeover",
  "ask_user",
  "connect_app",
  "message_user",
  "request_secret",
  "generate_secret",
  "list_secrets",
  "secret_request",
  "forget_secret",
  "render_plot",
  "generate_image",
  "generate_video",
  "add_mcp_server",
  "remember",
  "save_shared_memory",
  "web_search",
  "web_fetch",
  "cloud_agent_launch",
  "cloud_agent_status",
  "cloud_agent_reply",
  "cloud_agent_cancel",
  "request_purchase",
  "purchase_status",
  "paid_request",
  "search_history",
  "read_history",
  "save_memory",
  "recall_memory",
  "forget_memory",
  "task_catalog",
  "task_progress",
  "task_outcome",
  "start_task",
  "cancel_task",
  "scratchpad_list",
  "scratchpad_add",
  "scratchpad_update",
  "scratchpad_complete",
  "scratchpad_remove",
  "board_tickets",
  "ticket_get",
  "ticket_create",
  "ticket_update",
  "ticket_comment",
  "schedule_create",
  "schedule_list",
  "schedule_update",
  "schedule_cancel",
  "end_call",
  "call_user",
  "skill_read",
  "skill_create",
  "skill_update",
  "skill_delete",
  "run_subagent",
  "propose_instructions_update",
  "create_space",
  "spawn_bot",
  "update_bot",
  ...FLEET_TOOL_NAMES,
  "archive_bot",
  "message_bot",
  "handoff_to_bot",
  "connect_agent",
  "respond_agent_connection",
  "message_agent",
] as const;

export const BuiltinToolNameSchema = z.enum(BUILTIN_TOOL_NAMES);
export type BuiltinToolName = z.infer<typeof BuiltinToolNameSchema>;

/**
 * Typed as a set of plain strings so that has() takes any text; a set of the literal names would
 * refuse it at compile time.
 */
const names: ReadonlySet<string> = new Set(BUILTIN_TOOL_NAMES);

/**
 * Matches exactly: " shell" and "Shell" both fail, which is why both users below trim first. As a
 * type guard it also narrows the filtered array in disabledBuiltinToolSet.
 */
export function isBuiltinToolName(text: string): text is BuiltinToolName {
  return names.has(text);
}

/** The whole new list of the tools that are turned off for a bot. */
export const DisabledBuiltinToolsSchema = z
  .array(
    z
      .string()
      .trim()
      .min(1)
      .max(64)
      .refine(isBuiltinToolName, {
        // The input here is already trimmed, so " Shell " is reported as Shell.
        error: ({ input }) => `Unknown built-in tool: ${String(input)}`,
      }),
  )
  .max(BUILTIN_TOOL_NAMES.length)
  .transform((tools) => [...new Set(tools)]);
export type DisabledBuiltinTools = z.infer<typeof DisabledBuiltinToolsSchema>;

/** A stored list may name tools that no longer exist. */
export function disabledBuiltinToolSet(stored?: readonly string[]): Set<BuiltinToolName> {
  // Without a stored list the chain gives undefined, from which Set makes an empty set.
  return new Set(stored?.map((tool) => tool.trim()).filter(isBuiltinToolName));
}
