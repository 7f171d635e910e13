import { notePlace } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import type {
  AutomatedSender,
  AutomatedSenderPolicies,
  AutomatedSenderPolicyMode,
  ExternalConversation,
} from "#contract/bots/external-conversations.ts";
import { useI18n } from "#i18n/t.ts";
import {
  ambientValue,
  DEFAULT_ROLLUP_HOURS,
  type ListenMode,
  listenMode,
  roomAutomatedSenders,
  senderPolicy,
  withRollupHours,
  withSenderMode,
} from "#shared/account/team-conversation.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useSavedForm } from "#ui/saving/use-saved-form.ts";

export type PolicyForm = ReturnType<typeof usePolicyForm>;

/** Only what the person has touched: all else stays as it is stored when they save. */
interface Form {
  listening?: ListenMode;
  /** Null for the bot's own guidance. */
  guidance?: string | null;
  /** As the last save left it, or as it was when the person began to type. */
  oldGuidance?: string | null;
  /** By the sender's id. */
  modes: ReadonlyMap<string, AutomatedSenderPolicyMode>;
  typedHours: ReadonlyMap<string, string>;
}

/** A working copy of how a bot behaves in one outside conversation. */
export function usePolicyForm(conversation: ExternalConversation) {
  const { t } = useI18n();
  const saving = useSavedForm<Form>(`conversation ${conversation.id}`, {
    modes: new Map(),
    typedHours: new Map(),
  });
  const { change } = saving;
  const { listening, guidance, modes, typedHours } = saving.fields;
  const { oldGuidance = conversation.teamChatRules } = saving.fields;
  const policies = conversation.automatedSenderPolicies;
  const senders = roomAutomatedSenders(policies, conversation.automatedSenders);

  const modeOf = (sender: AutomatedSender) =>
    modes.get(sender.id) ?? senderPolicy(policies, sender).mode;
  const hoursOf = (sender: AutomatedSender) =>
    typedHours.get(sender.id) ??
    String(senderPolicy(policies, sender).rollupHours ?? DEFAULT_ROLLUP_HOURS);
  const typeHours = ({ id }: AutomatedSender, text: string) =>
    change({ typedHours: new Map(saving.read().fields.typedHours).set(id, text) });

  const setMode = ({ id }: AutomatedSender, mode: AutomatedSenderPolicyMode) =>
    change({ modes: new Map(saving.read().fields.modes).set(id, mode) });

  function withChoice(all: AutomatedSenderPolicies, sender: AutomatedSender) {
    const mode = modes.get(sender.id);
    const hours = mode ? hoursOf(sender) : typedHours.get(sender.id);
    const chosen = mode ? withSenderMode(all, sender, mode) : all;
    return hours !== undefined && senderPolicy(chosen, sender).mode === "rollup"
      ? withRollupHours(chosen, sender, Number(hours))
      : chosen;
  }

  async function store() {
    const place = notePlace();
    const { current } = await rpc("spaces/list", undefined, await place());
    const now = current.externalConversations.find(({ id }) => id === conversation.id);
    const { teamChatAmbientEnabled, teamChatRules, automatedSenderPolicies } = now ?? conversation;
    if (guidance !== undefined && ![oldGuidance, guidance].includes(teamChatRules)) {
      change({ oldGuidance: teamChatRules });
      throw new Error(
        t(
          "The instructions were changed elsewhere meanwhile. Save again to replace them with yours.",
        ),
      );
    }
    const policy = {
      externalConversationId: conversation.id,
      teamChatAmbientEnabled: listening ? ambientValue(listening) : teamChatAmbientEnabled,
      teamChatRules: guidance === undefined ? teamChatRules : guidance,
      automatedSenderPolicies: senders.reduce(withChoice, automatedSenderPolicies),
    };
    await rpc("externalConversations/updatePolicy", policy, await place());
    change({ oldGuidance: guidance });
  }

  const save = () =>
    saving.save(
      async (hasFocus) => {
        await store();
        if (hasFocus()) leaveScreen();
      },
      { fallback: t("Could not save") },
    );

  return {
    listening: listening ?? listenMode(conversation.teamChatAmbientEnabled),
    setListening: (mode: ListenMode) => change({ listening: mode }),
    guidance: guidance === undefined ? conversation.teamChatRules : guidance,
    setGuidance: (text: string | null) => change({ guidance: text, oldGuidance }),
    senders,
    modeOf,
    setMode,
    hoursOf,
    typeHours,
    saving,
    save,
  };
}
