/*
 * Turns a recorded demonstration into a playbook, writes a playbook out as a prompt, and decides
 * whether a message asks for the skill. That decision recognises a prompt by its first line, so
 * both use the same marker.
 */
import type { SkillPlaybook } from "#contract/work/skills.ts";
import type { TeachRecordingEvent, TeachSnapshot } from "#contract/work/teach-recordings.ts";
import { escapedPattern } from "../../composer/mention-tokens.ts";
import { recordedSteps } from "./recorded-steps.ts";

const RUN_PROMPT_MARKER = "Run taught skill:";
const MIN_SPOKEN_NAME_LENGTH = 3;

export function buildPlaybookFromRecording(
  goal: string,
  events: readonly TeachRecordingEvent[],
  snapshots: readonly TeachSnapshot[] = [],
): SkillPlaybook {
  const purpose = goal.trim();
  const steps = recordedSteps(events);
  // Only the last snapshot counts, and without a summary there the check falls back to the user's
  // goal.
  const lastScreen = snapshots.at(-1)?.summary;
  return {
    whenToUse: purpose || "When the user asks to repeat the demonstrated task.",
    inputs: purpose ? [purpose] : [],
    steps:
      steps.length > 0
        ? steps
        : ["Repeat the demonstrated workflow using the same navigation pattern."],
    howToCheck: lastScreen
      ? `The final screen should match: ${lastScreen}.`
      : "Confirm the outcome matches the user's goal before reporting success.",
    whatToReturn: "A short summary of what was completed and where outputs were saved.",
    approvalBoundaries:
      "Do not send messages, spend money, publish content, or delete data without explicit user approval.",
    failureHandling:
      "If a step fails or the expected screen is not visible, stop and ask the user before retrying.",
  };
}

export function formatSkillRunPrompt(
  name: string,
  playbook: SkillPlaybook,
  safeTest = false,
): string {
  const { inputs, steps } = playbook;
  // Optional lines are spread from arrays, so one that is left out leaves no blank line behind.
  return [
    `${RUN_PROMPT_MARKER} ${name}`,
    ...(safeTest
      ? ["This is a safe test run. Do not send, spend, delete, or publish anything."]
      : []),
    `When to use: ${playbook.whenToUse}`,
    ...(inputs.length > 0 ? [`Inputs: ${inputs.join("; ")}`] : []),
    "Steps:",
    ...steps.map((step, index) => `${index + 1}. ${step}`),
    `How to check: ${playbook.howToCheck}`,
    `Return: ${playbook.whatToReturn}`,
    `Approval boundaries: ${playbook.approvalBoundaries}`,
    `Failure handling: ${playbook.failureHandling}`,
  ].join("\n");
}

/** Whether a user asks for a taught skill. A run prompt never does, or it would start itself again. */
export function promptInvokesSkill(prompt: string, skillName: string): boolean {
  const [text, name] = [prompt.toLowerCase(), skillName.trim().toLowerCase()];
  // A very short name would turn up in ordinary sentences: "do" is even one of the verbs below.
  if (name.length < MIN_SPOKEN_NAME_LENGTH) return false;
  if (text.startsWith(RUN_PROMPT_MARKER.toLowerCase())) return false;
  // The verb must be a whole word, so "rerun" doesn't count, but it may stand anywhere in the
  // text.
  if (!/\b(?:run|use|do|repeat|perform|execute)\b/.test(text)) return false;
  // Lookarounds take the place of \b, which finds no boundary between the last plus of "c++" and a
  // space, and which would accept "export" in "exporté" because it takes "é" for no letter.
  const wholeName = String.raw`(?<![\p{L}\p{N}])${escapedPattern(name)}(?![\p{L}\p{N}])`;
  return new RegExp(wholeName, "u").test(text);
}
