import { useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import type {
  AutomatedSender,
  AutomatedSenderPolicyMode,
  ExternalConversation,
} from "#contract/bots/external-conversations.ts";
import { useI18n } from "#i18n/t.ts";
import {
  ambientValue,
  DEFAULT_ROLLUP_HOURS,
  listenMode,
  roomAutomatedSenders,
  senderPolicy,
  withRollupHours,
  withSenderMode,
} from "#shared/account/team-conversation.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useAction } from "#ui/hooks/use-action.ts";

export type PolicyForm = ReturnType<typeof usePolicyForm>;

/** A working copy of how a bot behaves in one outside conversation. */
export function usePolicyForm(conversation: ExternalConversation) {
  const { t } = useI18n();
  const [listening, setListening] = useState(listenMode(conversation.teamChatAmbientEnabled));
  /** Null for the bot's own guidance. */
  const [guidance, setGuidance] = useState(conversation.teamChatRules);
  const [policies, setPolicies] = useState(conversation.automatedSenderPolicies);
  const [typedHours, setTypedHours] = useState<ReadonlyMap<string, string>>(new Map());
  const saving = useAction();
  const senders = roomAutomatedSenders(policies, conversation.automatedSenders);

  const modeOf = (sender: AutomatedSender) => senderPolicy(policies, sender).mode;
  const hoursOf = (sender: AutomatedSender) =>
    typedHours.get(sender.id) ??
    String(senderPolicy(policies, sender).rollupHours ?? DEFAULT_ROLLUP_HOURS);
  const typeHours = ({ id }: AutomatedSender, text: string) =>
    setTypedHours((last) => new Map(last).set(id, text));

  function setMode(sender: AutomatedSender, mode: AutomatedSenderPolicyMode) {
    // A policy in another mode has no hours, so they are remembered here for the way back.
    typeHours(sender, hoursOf(sender));
    setPolicies((last) => withSenderMode(last, sender, mode));
  }

  function save() {
    const automatedSenderPolicies = senders
      .filter((sender) => modeOf(sender) === "rollup" && typedHours.has(sender.id))
      .reduce((all, sender) => withRollupHours(all, sender, Number(hoursOf(sender))), policies);
    return saving.run(
      async (hasFocus) => {
        await rpc("externalConversations/updatePolicy", {
          externalConversationId: conversation.id,
          teamChatAmbientEnabled: ambientValue(listening),
          teamChatRules: guidance,
          automatedSenderPolicies,
        });
        if (hasFocus()) leaveScreen();
      },
      { fallback: t("Could not save") },
    );
  }

  return {
    listening,
    setListening,
    guidance,
    setGuidance,
    senders,
    modeOf,
    setMode,
    hoursOf,
    typeHours,
    saving,
    save,
  };
}
