import type { Translate } from "#i18n/t.ts";
import { showSite } from "#shared/text/hidden-characters.ts";
import { type AskAction, selectedAskActionLabel } from "#shared/tools/asks.ts";
import { ALLOW_FOR_CHAT, ALLOWED_FOR_CHAT } from "../../presentation/approval-display.ts";

export { unescapeCardTitle as plainAskTitle } from "#shared/tools/approval-titles.ts";

/** What stands on the button of an action. */
export function askActionLabel(
  action: AskAction,
  approval: boolean,
  site: string | undefined,
  allowsChat: boolean,
  translate: Translate,
): string {
  if (!approval) return translate(action.label);
  if (action.outcome === "created") return translate("Create space");
  if (action.outcome === "cancelled") return translate("Cancel");
  switch (action.id) {
    case "allow":
      return translate(allowsChat ? ALLOW_FOR_CHAT : "Allow once");
    case "always":
      return site
        ? translate("Always allow {site}", { site: showSite(site) })
        : translate("Always allow this tool");
    case "deny":
      return translate("Deny");
    default:
      return translate(action.label);
  }
}

/** What stands below a question that takes no answer. */
export const closedNote = (canAnswer: boolean | undefined, t: Translate): string =>
  canAnswer === undefined ? t("Waiting for this bot’s response.") : t("No longer active");

/** What stands in place of the buttons once one of them was chosen. */
export function approvalAnswerLabel(
  answer: string | undefined,
  actions: readonly AskAction[] | undefined,
  approval: boolean,
  allowsChat: boolean,
  translate: Translate,
): string {
  if (!answer) return translate("Answered");
  const outcome = actions?.find(({ id }) => id === answer)?.outcome;
  if (approval && outcome) return translate(outcome === "created" ? "Created" : "Cancelled");
  if (approval && answer === "allow") {
    return translate(allowsChat ? ALLOWED_FOR_CHAT : "Allowed once");
  }
  if (approval && answer === "always") return translate("Always allowed");
  if (approval && answer === "deny") return translate("Denied");
  const chosen = translate(selectedAskActionLabel(answer, actions));
  return translate("Answered: {answer}", { answer: chosen });
}
