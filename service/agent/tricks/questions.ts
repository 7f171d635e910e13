import { TAKEOVER_COMPUTER_PENDING_STATE } from "#shared/thread/takeover.ts";
import { ask, say, show } from "../steps.ts";
import type { Trick } from "../trick.ts";

export const questions: Trick[] = [
  {
    word: "ask",
    shows: "a question back to you",
    *turn() {
      const answer = yield ask({ text: "Which city shall I look at?", input: "text" });
      yield* say(`${answer} it is. The weather there is fine.`);
    },
  },
  {
    word: "approve",
    shows: "a tool that needs your approval",
    *turn() {
      const answer = yield ask({
        text: "Allow Send email?",
        approvalEffectId: "send-email",
        approval: { kind: "tool", tool: { name: "send_email" }, target: "ada@example.com" },
        actions: [
          { id: "allow", label: "Allow" },
          { id: "always", label: "Always allow" },
          { id: "deny", label: "Deny" },
        ],
      });
      yield* say(answer === "deny" ? "All right, I won't send it." : "Sent.");
    },
  },
  {
    word: "tidy",
    shows: "two approvals, one right after the other",
    *turn() {
      for (const [name, target] of [
        ["read_files", "notes"],
        ["delete_files", "all"],
      ] as const) {
        const answer = yield ask({
          text: `Allow ${name}?`,
          approvalEffectId: name,
          approval: { kind: "tool", tool: { name }, target },
          actions: [
            { id: "allow", label: "Allow" },
            { id: "deny", label: "Deny" },
          ],
        });
        if (answer === "deny") return yield* say("All right, I'll leave them as they are.");
      }
      return yield* say("Everything is deleted.");
    },
  },
  {
    word: "choice",
    shows: "a few options to pick from",
    *turn() {
      yield show({
        kind: "choice",
        question: "What shall I start with?",
        subtitle: "You can change it later.",
        options: [
          { id: "inbox", letter: "A", label: "Sort my inbox" },
          { id: "trip", letter: "B", label: "Plan a trip" },
          { id: "research", letter: "C", label: "Look something up" },
        ],
      });
    },
  },
  {
    word: "computer",
    shows: "my computer needs you",
    *turn() {
      const text = "The site wants proof that I am **human**. Can you take over?";
      yield show({ kind: "computer", state: TAKEOVER_COMPUTER_PENDING_STATE, text });
      const reason = yield { do: "await takeover", wait: 0 };
      yield* say(reason === "done" ? "Thanks, I am in." : "All right, I'll find another way.");
    },
  },
];
