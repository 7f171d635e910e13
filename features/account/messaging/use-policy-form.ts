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
import { useSavedForm } from "#ui/saving/use-saved-form.ts";

export type PolicyForm = ReturnType<typeof usePolicyForm>;

interface Form {
  listening: ReturnType<typeof listenMode>;
  /** Null for the bot's own guidance. */
  guidance: string | null;
  policies: ExternalConversation["automatedSenderPolicies"];
  typedHours: ReadonlyMap<string, string>;
}

/** A working copy of how a bot behaves in one outside conversation. */
export function usePolicyForm(conversation: ExternalConversation) {
  const { t } = useI18n();
  const saving = useSavedForm<Form>(`conversation ${conversation.id}`, {
    listening: listenMode(conversation.teamChatAmbientEnabled),
    guidance: conversation.teamChatRules,
    policies: conversation.automatedSenderPolicies,
    typedHours: new Map(),
  });
  const { change } = saving;
  const { listening, guidance, policies, typedHours } = saving.fields;
  const senders = roomAutomatedSenders(policies, conversation.automatedSenders);

  const modeOf = (sender: AutomatedSender) => senderPolicy(policies, sender).mode;
  const hoursOf = (sender: AutomatedSender) =>
    typedHours.get(sender.id) ??
    String(senderPolicy(policies, sender).rollupHours ?? DEFAULT_ROLLUP_HOURS);
  const typeHours = ({ id }: AutomatedSender, text: string) =>
    change({ typedHours: new Map(saving.read().fields.typedHours).set(id, text) });

  function setMode(sender: AutomatedSender, mode: AutomatedSenderPolicyMode) {
    // A policy in another mode has no hours, so they are remembered here for the way back.
    typeHours(sender, hoursOf(sender));
    change({ policies: withSenderMode(saving.read().fields.policies, sender, mode) });
  }

  function save() {
    const automatedSenderPolicies = senders
      .filter((sender) => modeOf(sender) === "rollup" && typedHours.has(sender.id))
      .reduce((all, sender) => withRollupHours(all, sender, Number(hoursOf(sender))), policies);
    return saving.save(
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
    setListening: (mode: Form["listening"]) => change({ listening: mode }),
    guidance,
    setGuidance: (text: string | null) => change({ guidance: text }),
    senders,
    modeOf,
    setMode,
    hoursOf,
    typeHours,
    saving,
    save,
  };
}
