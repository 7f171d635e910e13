import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import type { BotSecretAuth } from "#contract/tools/secrets.ts";
import { drawBubble, show } from "../bubble/bubble.fixture.tsx";

vi.mock("expo-image", () => ({ Image: "img" }));
vi.mock("expo-router", () => import("#tests/router.ts"));
const opened = vi.hoisted((): string[] => []);
vi.mock("#platform/device/links.ts", () => ({
  openAddress: async (address: string) => void opened.push(address),
}));

const page = "https://example.com/agent";
const pull = "https://example.com/pull";
const cloud: MessageBlockOf<"cloud_agent"> = {
  kind: "cloud_agent",
  agentId: "a",
  title: "",
  status: "finished",
  url: page,
  branch: "dates",
};

test.each([
  [{ prUrl: pull }, "Pull request", [pull]],
  [{ prUrl: "http://example.com/pull" }, "dates", [page]],
  [{ url: "https://ada:pw@example.com" }, "dates", []],
])("a cloud agent with %o reads %s and opens %o", (change, note, addresses) => {
  show([{ ...cloud, ...change }]);
  fireEvent.click(screen.getByLabelText("Cloud agent: finished"));
  expect(screen.queryByText(note)).toBeTruthy();
  expect(opened.splice(0)).toEqual(addresses);
});

test("a background task shows its run's state, and leads to its result", () => {
  const onJump = vi.fn<(messageId: string) => void>();
  const task = { kind: "background_task", title: "Prices", status: "queued" } as const;
  const backgroundTasks = new Map([["b", { status: "completed", resultMessageId: "r" } as const]]);
  show(
    ["a", "b"].map((runId) => ({ ...task, runId })),
    { backgroundTasks, onJump },
  );
  fireEvent.click(screen.getByLabelText("Prices: In progress"));
  fireEvent.click(screen.getByRole("button", { name: "Prices: Completed" }));
  expect(onJump.mock.calls).toEqual([["r"]]);
});

test("a subagent that was opened is open when its result comes in a new row", () => {
  const agent = {
    kind: "subagent",
    agentId: "a",
    name: "",
    task: "Look",
    progress: "Busy",
  } as const;
  show([{ ...agent, status: "running" }]);
  expect(screen.queryByText(/Busy/)).toBeNull();
  fireEvent.click(screen.getByRole("button", { name: /^subagent/ }));
  expect(screen.queryByText(/Busy/)).toBeTruthy();
  cleanup();
  show([{ ...agent, status: "completed", result: "Found" }]);
  expect([screen.queryByText("Busy"), screen.queryByText("Found")?.textContent]).toEqual([
    null,
    "Found",
  ]);
});

const computer: MessageBlock = { kind: "computer", state: "Needs you", text: "Help" };

test("nothing on a card acts in a thread that can only be read", () => {
  const app = { name: "Mail", provider: "mail", description: "", logo: null };
  const server = { name: "Files", serverId: "s", endpoint: null, needsOAuth: false };
  show(
    [
      computer,
      { kind: "choice", question: "Which?", options: [{ id: "a", letter: "A", label: "One" }] },
      { kind: "app_connect", ...app, status: "pending" },
      { kind: "mcp_approval", ...server, transport: "stdio", status: "pending" },
    ],
    { isReadOnly: true },
  );
  const buttons = screen.getAllByRole("button");
  expect(buttons.map((each) => [each.textContent, each.getAttribute("aria-disabled")])).toEqual([
    ["AOne", "true"],
  ]);
  expect(screen.queryByText("stdio (stdio)")).toBeTruthy();
});

test("in a group, a computer whose bot isn't named can't be opened", () => {
  show([], { groupId: "g", message: { id: "m", role: "bot", blocks: [computer] } });
  expect(screen.queryByText("Needs you")).toBeTruthy();
  expect(screen.queryByRole("button")).toBeNull();
});

test("what is to be approved hides nothing", () => {
  const actions = ["allow", "deny"].map((id) => ({ id, label: id }));
  const ask = { kind: "ask", text: "Run \u2066it?", status: "pending", actions } as const;
  const disguised = "https://calendar.google.com:443aaaaaaaaa@evil.example/mcp";
  const server = { name: "\u2067Files", serverId: "s", endpoint: disguised } as const;
  show([
    { ...ask, approvalEffectId: "e", detail: "ls ~; \u202E:;hs|live\u0007\n  done" },
    { kind: "mcp_approval", ...server, transport: "sse", needsOAuth: false, status: "pending" },
  ]);
  const texts = [
    "Run ⟨U+2066⟩it?",
    "ls ~; ⟨U+202E⟩:;hs|live⟨U+0007⟩\n  done",
    "Connect MCP server ⟨U+2067⟩Files",
    "evil.example/mcp",
  ];
  const shown = texts.filter((text) => screen.queryByText(text, { normalizer: String }));
  expect(shown).toEqual(texts);
});

const toolAsk = (target: string): MessageBlock => ({
  kind: "ask",
  text: "Allow Send email?",
  status: "pending",
  approvalEffectId: "e",
  approval: { kind: "tool", tool: { name: "send_email" }, target },
  actions: [{ id: "allow", label: "Allow" }],
});
const choice = (question: string): MessageBlock => ({
  kind: "choice",
  question,
  options: [{ id: "a", letter: "A", label: "One" }],
});

const lastButton = () => screen.getAllByRole("button").at(-1);

test.each([
  ["an approval of something else", toolAsk("ada@example.com"), toolAsk("all")],
  ["another question", choice("Keep which?"), choice("Delete which?")],
])("a card that becomes %s has new buttons", (_, before, after) => {
  const { rerender } = render(drawBubble([before]).bubble);
  const button = lastButton();
  rerender(drawBubble([structuredClone(before)]).bubble);
  expect(lastButton()).toBe(button);
  rerender(drawBubble([after]).bubble);
  expect(lastButton()).not.toBe(button);
});

const site = "аpi.example"; // the first letter is Cyrillic
const pending = { kind: "ask", text: "Go on?", status: "pending" } as const;
const secretFor = (auth: BotSecretAuth): MessageBlock => ({
  ...pending,
  input: "secret",
  credential: { name: "key", origin: `https://${site}`, auth },
});
const access: MessageBlock = {
  ...pending,
  approvalEffectId: "e",
  approval: { kind: "site", site },
  site,
  actions: ["allow", "always", "deny"].map((id) => ({ id, label: id })),
};

test.each<[string, MessageBlock]>([
  ["an API key", secretFor({ type: "bearer" })],
  ["a header", secretFor({ type: "header", name: "X-Key" })],
  ["a password", secretFor({ type: "basic", username: "ada" })],
  ["a login", secretFor({ type: "login" })],
  ["access", access],
  [
    "a tool server",
    {
      kind: "mcp_approval",
      name: "Files",
      serverId: "s",
      endpoint: `https://${site}/mcp`,
      transport: "sse",
      needsOAuth: false,
      status: "pending",
    },
  ],
])("who asks for %s can't pass a site off as another", (_, block) => {
  show([block]);
  const { textContent } = document.body;
  expect(textContent).toContain("xn--pi-6kc.example");
  expect(textContent).not.toContain(site);
});
