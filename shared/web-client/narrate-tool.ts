/*
 * Turns the name of a tool into a short English phrase to be spoken. The name loses its MCP prefix
 * and is looked up in a table turned round at load, from tool to phrase. A name that isn't there
 * is read out itself, if it's plain enough.
 */
import { shortenPaths } from "../voice/speakable.ts";

/**
 * Each value is a list of names parted by single spaces, in lower case because the lookup lowers
 * the name first.
 */
const toolsByPhrase = {
  "running a command": "bash shell terminal run_command execute computer_exec",
  "reading a file": "read read_file view list_files",
  "writing a file": "write write_file create_file",
  "editing a file": "edit apply_patch str_replace multiedit",
  searching: "grep search glob find",
  "searching the web": "web_search websearch",
  "reading a page": "web_fetch webfetch fetch",
  "looking at the screen": "screenshot computer_observe",
  "using the page": "browser_navigate browser_snapshot browser_act",
  "using the computer": "click type_text press_key scroll computer_batch computer_act",
  "opening a page": "open_url",
  "checking who's around": "list_bots",
  "asking a teammate": "ask_bot",
  "starting a subagent": "run_subagent",
  "creating a bot": "spawn_bot",
  "creating a space": "create_space",
  "checking your bots": "list_fleet",
  "creating a group": "create_group",
  "updating a group": "update_group",
  "organizing the sidebar": "organize_bot",
  "rewriting a bot's instructions": "set_child_instructions",
  "setting a bot's model": "set_child_bot_model",
  "scheduling a routine": "create_child_routine",
  "archiving a bot": "archive_bot delete_bot",
  "writing a memory": "remember",
  "saving shared memory": "save_shared_memory",
  "attaching a file": "attach_file",
  "asking you to take over": "request_takeover",
};

const phrases = new Map(
  Object.entries(toolsByPhrase).flatMap(([phrase, tools]) =>
    tools.split(" ").map((tool) => [tool, phrase] as const),
  ),
);

/** What a voice says of a tool call, in English. Nothing for a name that can't be pronounced. */
export function narrateTool(toolName: string): string | undefined {
  const name = toolName.replace(/^mcp__[^_]+__/, "").trim();
  // "Error: boom" would pass the test for plain characters below and be read out as a running
  // tool.
  if (/^(?:auto-approved|error):/i.test(name)) return undefined;
  const short = shortenPaths(name).slice(0, 40);
  // `\w` covers ASCII letters, digits and the underscore, so "查找" gives nothing. Neither does an
  // empty name, as `+` needs a character.
  const plain = /^[\w .:/-]+$/.test(short) ? `running ${short}` : undefined;
  return phrases.get(name.toLowerCase()) ?? plain;
}
