import type { MentionTarget } from "#contract/catalogue/send-input.ts";
import {
  type ComposerMentionOption,
  mentionChipKey,
  partitionComposerMentions,
  stripMentionKinds,
  toThreadMentionPayload,
} from "./mentions.ts";

/** What becomes of a message. Outboxes store it. */
export interface ComposerSendPlan {
  /** Without the names of groups and routines. */
  trimmed: string;
  routineIds: string[];
  rerouteGroupId: string | null;
  rerouteGroupName: string | null;
  mentionPayload: MentionTarget[];
  shouldSend: boolean;
  shouldOpenGroup: boolean;
  shouldRunRoutines: boolean;
  isNoOp: boolean;
}

export function resolveComposerSendPlan(message: {
  text: string;
  /** As they were chosen, but those of one name in the order of the text, which tells them apart. */
  mentions: readonly ComposerMentionOption[];
  hasAttachments: boolean;
}): ComposerSendPlan {
  const { groups, routines } = partitionComposerMentions(message.mentions);
  const trimmed = stripMentionKinds(message.text.trim(), message.mentions, ["group", "routine"]);
  const others = new Map(
    message.mentions
      .filter(({ kind }) => kind !== "group" && kind !== "routine")
      .map((chip) => [mentionChipKey(chip), chip]),
  );
  const routineIds = [...new Set(routines.map(({ id }) => id))];
  const shouldSend = trimmed !== "" || message.hasAttachments;
  const shouldOpenGroup = groups.length > 0;
  const shouldRunRoutines = routineIds.length > 0;
  return {
    trimmed,
    routineIds,
    rerouteGroupId: groups[0]?.id ?? null,
    rerouteGroupName: groups[0]?.name ?? null,
    mentionPayload: toThreadMentionPayload([...others.values()]),
    shouldSend,
    shouldOpenGroup,
    shouldRunRoutines,
    isNoOp: !shouldSend && !shouldOpenGroup && !shouldRunRoutines,
  };
}
