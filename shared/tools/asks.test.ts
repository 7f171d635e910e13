/*
 * Checks how approval cards are recognised, answered, read and displayed. Small builders make
 * blocks that hold just the fields a case needs, and the tables pair an input with its whole
 * expected result. The later tests build on the earlier ones: first what counts as an approval,
 * then what its title or record says, and last how its tool and detail lines appear.
 */
import { expect, test } from "vitest";
import { approvalDetailLines } from "./approval-details.ts";
import { approvalFromTitle } from "./approval-titles.ts";
import { askAllowsChat, askApproval, describeApprovalTool } from "./approvals.ts";
import {
  type AskBlock,
  isApprovalAskBlock,
  resolveAskChoice,
  selectedAskActionLabel,
} from "./asks.ts";

/**
 * Labels differ from ids by a "!", so a match by one can't pass for a match by the other.
 */
const actions = (...ids: string[]) => ids.map((id) => ({ id, label: `${id}!` }));
/**
 * The given fields are spread last and so replace the default text.
 */
const ask = (fields: Partial<AskBlock> = {}): AskBlock => ({ kind: "ask", text: "?", ...fields });

// Both "allow" and "deny" must be there, "always" may be, and any other id disqualifies the block,
// as does a lack of approvalEffectId.
test.each([
  [{ approvalEffectId: "e", actions: actions("allow", "always", "deny") }, true],
  [{ approvalEffectId: "e", actions: actions("allow") }, false],
  [{ approvalEffectId: "e", actions: actions("allow", "deny", "later") }, false],
  [{ actions: actions("allow", "deny") }, false],
])("%j is a request for approval: %s", (fields, isApproval) => {
  expect(isApprovalAskBlock(ask(fields))).toBe(isApproval);
});

test("an answer selects an action by its id, else by its label in any case", () => {
  const choices = [
    { id: "yes", label: "Go on" },
    { id: "no", label: "YES" },
  ];
  // The id wins here although the second label also reads "YES" when case is ignored. "Yes" with a
  // capital equals no id, so the next line falls through to that label.
  expect(resolveAskChoice(" yes ", choices)?.id).toBe("yes");
  expect(resolveAskChoice("Yes", choices)?.id).toBe("no");
  expect(selectedAskActionLabel(" GO ON", choices)).toBe("Go on");
  // An empty answer resolves to no action and comes back as it was given.
  expect(selectedAskActionLabel("", choices)).toBe("");
  expect(selectedAskActionLabel("else", undefined)).toBe("else");
});

// These cases pin the edges of the patterns. A space may have an empty name but a group may not, a
// space's name keeps its backslashes, and the subject of a schedule ends at the first "” for ",
// which leaves the rest to the name.
test.each([
  ["Run on your computer?", { kind: "user_computer" }],
  ["Create space “”?", { kind: "create_space", name: "" }],
  ["Create space “a\\*”?", { kind: "create_space", name: "a\\*" }],
  ["Create group “”?", undefined],
  ["Create group “a\\*b\\c”?", { kind: "fleet_create_group", name: "a*b\\c" }],
  [
    "Schedule “a” for b” for c?",
    { kind: "fleet_schedule_routine", subject: "a", name: "b” for c" },
  ],
  ["Change the model of a\nb?", { kind: "fleet_set_model", name: "a\nb" }],
  ["Review before delete bot (Ada (old))", { kind: "delete_bot", name: "Ada (old)" }],
  ["Review before archive bot", { kind: "archive_bot" }],
  ["Review before web_fetch → a.b", { kind: "site", site: "a.b" }],
  ["Review before web_fetch", { kind: "tool", tool: { name: "web_fetch" } }],
  ["Review before shell → x → y", { kind: "tool", tool: { name: "shell" }, target: "x → y" }],
  [
    "Review before A_GET, B_GET, …",
    {
      kind: "tool",
      tool: { name: "COMPOSIO_MULTI_EXECUTE_TOOL", actions: ["A_GET", "B_GET"] },
      actionCount: 3,
    },
  ],
  ["Review before A_GET, B_GET → x", undefined],
  ["Review before something else", undefined],
  ["Delete?", undefined],
])("the title %j", (title, approval) => {
  expect(approvalFromTitle(title)).toEqual(approval);
});

test("an approval is read from its record, else from its title", () => {
  const block = ask({
    text: "Run on your computer?",
    approvalEffectId: "e",
    actions: [...actions("deny"), { id: "allow", label: "Allow for this chat" }],
  });
  // This record differs from what the title says, which shows which of the two is used.
  const approval = { kind: "tool", tool: { name: "shell" } } as const;
  expect(askApproval(block)).toEqual({ kind: "user_computer" });
  // toBe asks for the same object, so the record must be handed on without a copy.
  expect(askApproval({ ...block, approval })).toBe(approval);
  const instructionUpdate = { botId: "b", before: "", after: "", reason: "" };
  // A block with an instruction update gives no approval, even though its title could be read.
  expect(askApproval({ ...block, instructionUpdate })).toBeUndefined();
  expect(askAllowsChat(block)).toBe(true);
  // Once there is a record, the label "Allow for this chat" no longer counts, and this record has
  // no allowScope.
  expect(askAllowsChat({ ...block, approval })).toBe(false);
});

/**
 * With no apps passed in, an app can come only from the capitals that begin a tool's name.
 */
const described = (name: string, listed?: string[], count?: number) => {
  const { more, rawName } = describeApprovalTool({ name, actions: listed }, count, []);
  return { more, rawName };
};

test("a friendly title names the tool besides", () => {
  expect(described("GMAIL_SEND_EMAIL")).toEqual({ more: 0, rawName: "GMAIL_SEND_EMAIL" });
  expect(described("mcp__a__create_issue")).toMatchObject({ rawName: "mcp__a__create_issue" });
  // "x" holds no verb, so the display has no friendly title and needs no raw name beside it.
  expect(described("mcp__a__x")).toEqual({ more: 0, rawName: undefined });
  expect(described("X", ["A_GET", "B_GET"])).toEqual({ more: 1, rawName: undefined });
  // The given count outranks the one listed action: 7 - 1 = 6.
  expect(described("X", ["A_GET"], 7).more).toBe(6);
});

test("the lines of a card are told from what people wrote", () => {
  const text = "Repeats 0 9 * * *, next at 9:00\nPrompt: a\nPrompt: b";
  // The raw text comes first, and only the first "Prompt: " line is read as a template; the second
  // stays plain text, as a prompt may itself contain such a line.
  expect(approvalDetailLines("fleet_schedule_routine", text, "raw")).toEqual([
    { text: "raw" },
    { template: "Repeats {cron}, next at {when}", values: { cron: "0 9 * * *", when: "9:00" } },
    { template: "Prompt: {prompt}", values: { prompt: "a" } },
    { text: "Prompt: b" },
  ]);
  expect(approvalDetailLines("fleet_set_model", "From: Default model\nTo: x")).toEqual([
    { template: "From: Default model", values: {} },
    { template: "To: {model}", values: { model: "x" } },
  ]);
  // A detail that equals the raw text appears once, not twice.
  expect(approvalDetailLines("tool", "shell", "shell")).toEqual([{ text: "shell" }]);
  expect(approvalDetailLines("tool", undefined)).toEqual([]);
});
