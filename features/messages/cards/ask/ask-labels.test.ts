import { expect, test } from "vitest";
import { t } from "#i18n/t.ts";
import { approvalAnswerLabel, askActionLabel } from "./ask-labels.ts";

const allow = { id: "allow", label: "Yes" };
const create = { id: "allow", label: "Yes", outcome: "created" as const };
const always = { id: "always", label: "Always" };

test("the buttons of an approval say what they do", () => {
  expect(askActionLabel(allow, false, undefined, false, t)).toBe("Yes");
  expect(askActionLabel(allow, true, undefined, true, t)).toBe("Allow for this chat");
  expect(askActionLabel(create, true, undefined, false, t)).toBe("Create space");
  expect(askActionLabel(always, true, "x.com", false, t)).toBe("Always allow x.com");
  expect(askActionLabel(always, true, undefined, false, t)).toBe("Always allow this tool");
});

const label = (answer: string | undefined, approval: boolean, action = allow) =>
  approvalAnswerLabel(answer, [action], approval, false, t);

test("an answer reads as what was chosen", () => {
  expect(label(undefined, true)).toBe("Answered");
  expect(label("allow", true)).toBe("Allowed once");
  expect(label("allow", true, create)).toBe("Created");
  expect(label("YES", false)).toBe("Answered: Yes");
  expect(label("maybe", false)).toBe("Answered: maybe");
});
