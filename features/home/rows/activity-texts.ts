import type { RunActivityRow } from "#contract/messages/runs.ts";
import { t as translate, type Translate } from "#i18n/t.ts";

/** What the run is about: the user's words, or those of the bot that asked for it. */
export function activityPreview(
  {
    trigger,
    promptSnippet,
    agentMessage,
  }: Pick<RunActivityRow, "trigger" | "promptSnippet" | "agentMessage">,
  t: Translate = translate,
): string {
  if (trigger !== "bot_message" || !agentMessage) return promptSnippet;
  if (agentMessage.kind === "unknown") return t("Message from another agent");
  const { kind, text } = agentMessage;
  const name = agentMessage.fromBotName.trim() || t("Another agent");
  if (kind === "update") {
    return text
      ? t("Update from {name}: {text}", { name, text })
      : t("Update from {name}", { name });
  }
  return text ? t("{name} asked: {text}", { name, text }) : t("{name} asked", { name });
}
