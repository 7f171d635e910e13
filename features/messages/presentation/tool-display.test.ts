/*
 * Checks the sentences made from tool calls, approvals and stop texts, with English as the
 * language and Gmail as the one known app. The tables go from raw tool names to the final words,
 * so they cover describeToolCall as well as the templates.
 */
import { expect, test } from "vitest";
import type { AskApproval } from "#contract/messages/interactive-blocks.ts";
import type { ToolCallRef } from "#contract/messages/tool-refs.ts";
import { t } from "#i18n/t.ts";
import { approvalDetail, approvalTitle, statusLineText } from "./approval-display.ts";
import { activityLabel, botStopText, mayNameApp } from "./tool-display.ts";

const gmail = { slug: "gmail", name: "Gmail", logo: "logo.png" };

// A detail of blanks counts as none, and shell shows no detail at all. Three actions are told as
// the first and "2 more". A name that fits no known app, server or verb is shown as it stands.
test.each<[ToolCallRef, string]>([
  [{ name: "read_file", detail: "plan.md" }, "Reading plan.md"],
  [{ name: "read_file", detail: "  " }, "Reading a file"],
  [{ name: "shell", detail: "ls" }, "Running a command"],
  [{ name: "COMPOSIO_SEARCH_TOOLS" }, "Using Composio to search tools"],
  [{ name: "GMAIL_REPLY_TO_EMAIL" }, "Using Gmail to reply to emails"],
  [
    { name: "x", actions: ["GMAIL_REPLY_TO_EMAIL", "GMAIL_LIST_LABELS", "GMAIL_GET_DRAFT"] },
    "Using Gmail to reply to emails and 2 more",
  ],
  [{ name: "mcp__files__read_file" }, "Using files to fetch files"],
  [{ name: "mcp__files__frobnicate" }, "Using files: frobnicate"],
  [{ name: "do_it" }, "Using do_it"],
])("%j shows as %j", (tool, text) => {
  expect(activityLabel({ text: "Working", tool }, [gmail], t).text).toBe(text);
});

test("an app's icon goes with its activity, and apps are needed only where they may be named", () => {
  // The very object from the list must come back, not a copy.
  expect(activityLabel({ text: "", tool: { name: "GMAIL_SEND_EMAIL" } }, [gmail], t).app).toBe(
    gmail,
  );
  expect(activityLabel({ text: "Working" }, [gmail], t)).toEqual({ text: "Working" });
  // Shell, MCP and Composio names are settled without the list of apps; "do_it" isn't, since it
  // might still belong to one.
  const needed = ["shell", "mcp__a__b", "COMPOSIO_SEARCH_TOOLS", "GMAIL_SEND_EMAIL", "do_it"];
  expect(needed.filter((name) => mayNameApp({ name }))).toEqual(["GMAIL_SEND_EMAIL", "do_it"]);
});

// Undefined means that too little is known for a title: a site without its address, or a routine
// without its subject. A bot to delete needs no name, as there is a wording without it. An
// actionCount of 3 gives "2 more" though only one action is listed.
test.each<[AskApproval, string | undefined]>([
  [{ kind: "site", site: "x.com" }, "Allow access to x.com?"],
  [{ kind: "site" }, undefined],
  [{ kind: "delete_bot", name: "Ada" }, "Delete bot “Ada”?"],
  [{ kind: "delete_bot", name: "" }, "Delete this bot?"],
  [{ kind: "fleet_schedule_routine", name: "Ada" }, undefined],
  [{ kind: "fleet_schedule_routine", name: "Ada", subject: "News" }, "Schedule “News” for Ada?"],
  [{ kind: "tool" }, undefined],
  [{ kind: "tool", tool: { name: "shell" }, target: "ls" }, "Allow shell: ls?"],
  [
    { kind: "tool", tool: { name: "GMAIL_SEND_EMAIL" }, target: "Bo" },
    "Allow Gmail to send emails: Bo?",
  ],
  [
    {
      kind: "tool",
      tool: { name: "x", actions: ["GMAIL_SEND_EMAIL"] },
      actionCount: 3,
      target: "Bo",
    },
    "Allow Gmail to send emails and 2 more?",
  ],
])("an approval of %j asks %j", (approval, title) => {
  expect(approvalTitle(approval, [gmail], t)?.text).toBe(title);
});

test("the tool's own name stands in the detail where the title hides it", () => {
  const tool = { name: "GMAIL_SEND_EMAIL" };
  const title = approvalTitle({ kind: "tool", tool }, [gmail], t);
  expect(title).toMatchObject({ app: gmail, rawName: tool.name });
  // The title says "Gmail to send emails", so the raw name goes on a line of its own above the
  // detail.
  expect(approvalDetail({ kind: "tool" }, "To: Bo", title?.rawName, t)).toBe(
    `${tool.name}\nTo: Bo`,
  );
  // A detail that already is the raw name isn't doubled, and an empty one without a raw name gives
  // no detail.
  expect(approvalDetail({ kind: "tool" }, tool.name, title?.rawName, t)).toBe(tool.name);
  expect(approvalDetail({ kind: "tool" }, "", undefined, t)).toBeUndefined();
});

test("only the server's own stop texts are put into other words", () => {
  // Spaces around the text and zeros before the number don't keep it from being recognised.
  expect(botStopText(" Stopped: more than 020 tool calls in one turn. ", t)).toBe(
    "Stopped: more than 20 tool calls in one turn.",
  );
  // Without a number it isn't a stop text, and a status line that isn't recognised comes back
  // unchanged, with its last space.
  expect(botStopText("Stopped: more than a few.", t)).toBeUndefined();
  expect(statusLineText("Ada joined ", t)).toBe("Ada joined ");
});
