/*
 * Holds the English wording for tool calls, in tables keyed by tool, verb and object. Built-in
 * tools and Composio's own tools have whole phrases, while actions of apps are put together from
 * one verb and one object. toolDisplayText looks the words up and translates them, and
 * TOOL_DISPLAY_MESSAGES gathers the values of each table, so a new entry is listed there without
 * further work. Rewording a text changes the key by which its translation is found.
 */
import type { BuiltinActivityTool, ComposioMeta } from "#shared/tools/tool-calls.ts";
import type { ToolObject, ToolVerb } from "#shared/tools/tool-words.ts";

// Each English text is the key of its translation.

export interface ToolPhrase {
  /**
   * Also the fallback when a call comes without a detail, so it must make sense alone.
   */
  text: string;
  /** For a call that tells what it works on. */
  withDetail?: string;
}

/**
 * The Record type demands an entry for each built-in tool, so a new one fails to compile until it
 * has a phrase. Leaving out withDetail keeps the detail off the screen: shell with "ls" still
 * reads "Running a command". The placeholder must be called {detail}, the one name that
 * toolDisplayText fills.
 */
export const BUILTIN_TOOL_PHRASES: Record<BuiltinActivityTool, ToolPhrase> = {
  shell: { text: "Running a command" },
  user_computer_shell: { text: "Running on your computer" },
  read_file: { text: "Reading a file", withDetail: "Reading {detail}" },
  write_file: { text: "Writing a file", withDetail: "Writing {detail}" },
  list_files: { text: "Listing files", withDetail: "Listing {detail}" },
  attach_file: { text: "Attaching a file", withDetail: "Attaching {detail}" },
  create_canvas: { text: "Creating a page", withDetail: "Creating page {detail}" },
  open_path: { text: "Opening a file", withDetail: "Opening {detail}" },
  render_plot: { text: "Rendering a chart" },
  add_mcp_server: {
    text: "Connecting an MCP server",
    withDetail: "Connecting MCP server: {detail}",
  },
  computer_observe: { text: "Looking at the screen" },
  browser_navigate: { text: "Opening a page", withDetail: "Opening page: {detail}" },
  browser_snapshot: { text: "Reading the page" },
  browser_act: { text: "Using the page" },
  computer_act: { text: "Operating the computer" },
  run_subagent: { text: "Delegating to a helper", withDetail: "Delegating to helper: {detail}" },
  create_space: { text: "Creating a space", withDetail: "Creating space: {detail}" },
  list_fleet: { text: "Checking your bots" },
  create_group: { text: "Creating a group", withDetail: "Creating group: {detail}" },
  update_group: { text: "Updating a group", withDetail: "Updating group: {detail}" },
  organize_bot: { text: "Organizing the sidebar" },
  set_child_instructions: { text: "Rewriting a bot's instructions" },
  set_child_bot_model: { text: "Setting a bot's model" },
  create_child_routine: {
    text: "Scheduling a routine",
    withDetail: "Scheduling routine: {detail}",
  },
  remember: { text: "Saving a note to memory" },
  save_shared_memory: {
    text: "Saving shared memory",
    withDetail: "Saving shared memory: {detail}",
  },
  web_search: { text: "Searching the web", withDetail: "Searching the web: {detail}" },
  web_fetch: { text: "Reading a page", withDetail: "Reading page: {detail}" },
  skill_read: { text: "Reading a skill", withDetail: "Reading skill: {detail}" },
  skill_create: { text: "Creating a skill", withDetail: "Creating skill: {detail}" },
  skill_update: { text: "Updating a skill", withDetail: "Updating skill: {detail}" },
  skill_delete: { text: "Deleting a skill", withDetail: "Deleting skill: {detail}" },
};

/**
 * Whole sentences without placeholders, as these calls are about Composio itself and name no app.
 * They are translated as one piece, not built from a verb and an object.
 */
export const COMPOSIO_PHRASES: Record<ComposioMeta, string> = {
  search_tools: "Using Composio to search tools",
  multi_execute: "Using Composio to run tools",
  manage_connections: "Using Composio to manage connections",
  remote_workbench: "Using Composio's remote workbench",
  remote_bash: "Using Composio's remote shell",
  get_tool_schemas: "Using Composio to read tool details",
};

/**
 * Each follows "to" in "Using {app} to {verb} {object}", so it must be a bare infinitive. Reply
 * carries its own preposition, because the object comes right after it: "Using Gmail to reply to
 * emails".
 */
export const TOOL_VERB_MESSAGES: Record<ToolVerb, string> = {
  fetch: "fetch",
  list: "list",
  search: "search",
  send: "send",
  reply: "reply to",
  create: "create",
  update: "update",
  delete: "delete",
  move: "move",
  upload: "upload",
  download: "download",
  archive: "archive",
};

/**
 * Plural throughout, so that the words fit after a verb without an article or a count. A call that
 * sends one email therefore still reads "send emails".
 */
export const TOOL_OBJECT_MESSAGES: Record<ToolObject, string> = {
  email: "emails",
  message: "messages",
  thread: "threads",
  draft: "drafts",
  label: "labels",
  attachment: "attachments",
  contact: "contacts",
  event: "events",
  calendar: "calendars",
  file: "files",
  folder: "folders",
  document: "documents",
  sheet: "sheets",
  row: "rows",
  page: "pages",
  database: "databases",
  task: "tasks",
  issue: "issues",
  pull_request: "pull requests",
  repository: "repositories",
  channel: "channels",
  user: "users",
  comment: "comments",
  meeting: "meetings",
};
