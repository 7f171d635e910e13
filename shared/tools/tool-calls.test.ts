/*
 * Checks what is kept of a tool call and how its name is turned into a display. The same three
 * apps serve most cases, so known slugs, slugs read from the name itself and names without an app
 * can be compared.
 */
import { expect, test } from "vitest";
import {
  describeToolCall,
  type ToolApp,
  toolAppsFromCatalog,
  toolCallRef,
  toolDisplayApp,
  toolRefFromStepLabel,
} from "./tool-calls.ts";

const gmail: ToolApp = { slug: "gmail", name: "Gmail", logo: "g.png" };
const sheets: ToolApp = { slug: "google_sheets", name: "Sheets", logo: null };
/**
 * "google" and "google_sheets" both begin the name google_sheets_rows_insert; the longer slug has
 * to win, although the shorter stands first.
 */
const apps = [{ slug: "google", name: "Google", logo: null }, gmail, sheets];

test("a reference keeps within what messages may store", () => {
  expect(toolCallRef("x".repeat(201))).toBeUndefined();
  expect(toolCallRef("  ")).toBeUndefined();
  expect(toolCallRef(" shell ", { actions: [" "], detail: " " })).toEqual({ name: "shell" });
  // " A " repeats "A" once trimmed, "b c" has a space and "_d" starts with an underscore. Of the
  // six names left, the first five stay.
  const actions = ["A", " A ", "b c", "_d", "E", "F", "G", "H", "I"];
  expect(toolCallRef("x", { actions })?.actions).toEqual(["A", "E", "F", "G", "H"]);
  // 199 characters and the "…" make exactly 200.
  expect(toolCallRef("x", { detail: "d".repeat(250) })?.detail).toBe(`${"d".repeat(199)}…`);
  // Each emoji takes two UTF-16 units, so the text is 202 long and a cut at 199 would halve the
  // first one. It has to go as a whole.
  const emoji = toolCallRef("x", { detail: `${"d".repeat(198)}😀😀` });
  expect(emoji?.detail).toBe(`${"d".repeat(198)}…`);
});

test.each([
  ["GMAIL_SEND_EMAIL", { kind: "app_action", app: gmail, verb: "send", object: "email", more: 0 }],
  ["GMAIL_FETCH_MESSAGE_BY_THREAD_ID", { verb: "fetch", object: "message" }],
  ["GMAIL_FORWARD", { kind: "app", app: gmail, more: 0 }],
  ["google_sheets_rows_insert", { app: sheets, verb: "create", object: "row" }],
  [
    "LINEAR_CREATE_AN_ISSUE",
    { app: { slug: "linear", name: "Linear", logo: null }, verb: "create", object: "issue" },
  ],
  ["GITHUB_PULL_REQUESTS_LIST", { verb: "list", object: "pull_request" }],
  ["GITHUB_GET_STARS_OF_REPOSITORIES", { kind: "app" }],
  ["CAL_MOVE_TO_FOLDER", { verb: "move", object: "folder" }],
  ["mcp__linear__create_issue", { kind: "mcp", server: "linear", verb: "create", object: "issue" }],
  ["mcp__a__b__c", { kind: "mcp", server: "a", tool: "b__c" }],
  ["mcp____b", { kind: "unknown", name: "mcp____b" }],
  ["composio_search_tools", { kind: "composio", meta: "search_tools" }],
  ["frobnicate", { kind: "unknown", name: "frobnicate" }],
])("describes %s", (name, display) => {
  // toMatchObject compares only the fields that a row lists.
  expect(describeToolCall({ name }, apps)).toMatchObject(display);
});

test("a call of several actions is described by its first", () => {
  // The blank action is not counted, so one further action remains besides the first.
  const call = { name: "COMPOSIO_MULTI_EXECUTE_TOOL", actions: ["GMAIL_GET_DRAFT", " ", "X_Y"] };
  const display = describeToolCall(call, apps);
  expect(display).toMatchObject({ kind: "app_action", object: "draft", more: 1 });
  expect(toolDisplayApp(display)).toBe(gmail);
  // "what" leads to no app, so the description falls back to the tool that makes the call.
  const unknown = describeToolCall({ ...call, actions: ["what"] }, apps);
  expect(unknown).toEqual({ kind: "composio", meta: "multi_execute" });
});

test("a built-in tool brings its detail", () => {
  expect(describeToolCall({ name: "shell", detail: " ls " }, [])).toEqual({
    kind: "builtin",
    tool: "shell",
    detail: "ls",
  });
});

const item = (slug: string, logo: string | null) => ({ slug, name: `${slug}!`, logo });

test("the catalogue names each app once, if possible with its logo", () => {
  const items = [item("a", null), item("b", "1"), item(" ", null), item("A", "2"), item("B", "3")];
  // "A" brings the logo that "a" lacks and takes over its place at the front. "B" changes nothing,
  // as "b" already has a logo, and the blank slug is dropped.
  expect(toolAppsFromCatalog(items)).toEqual([item("A", "2"), item("b", "1")]);
});

test("reads a tool back from the label of a step", () => {
  expect(toolRefFromStepLabel(" Web search ")).toEqual({ name: "web_search" });
  // The "!" can't be part of a tool's name.
  expect(toolRefFromStepLabel("Did it!")).toBeUndefined();
});
