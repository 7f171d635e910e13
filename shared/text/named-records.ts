import { isRecord } from "#contract/record.ts";
import type { IdentityLabels } from "./display-names.ts";
import { block, fields, list, name, nameOrNull, type Rewriter } from "./name-rewriters.ts";

function searchHit(labels: IdentityLabels): Rewriter {
  const names = { botName: name(labels.bot), groupName: name(labels.group) };
  const titled = (label: string) => fields({ ...names, title: name(label) });
  return (hit) => {
    if (!isRecord(hit)) return hit;
    if (hit.kind === "routine") return titled(labels.routine)(hit);
    if (hit.kind !== "conversation" && hit.kind !== "message") return fields(names)(hit);
    return titled(hit.groupId == null ? labels.bot : labels.group)(hit);
  };
}

/** The records of the server that bear names, each with the way to show it. */
export function namedRecords(labels: IdentityLabels) {
  const bot = fields({ name: name(labels.bot), title: name("") });
  const member = fields({ name: name(labels.bot) });
  const group = fields({ name: name(labels.group), members: list(member) });
  const section = fields({ name: name(labels.chats) });
  const message = fields({ blocks: list(block(labels)) });
  return {
    bot,
    group,
    section,
    routine: fields({ name: name(labels.routine) }),
    space: fields({
      name: name(labels.space),
      bots: list(bot),
      groups: list(group),
      botSections: list(section),
    }),
    thread: fields({
      groupName: nameOrNull(labels.group),
      members: list(member),
      messages: list(message),
    }),
    runRow: fields({
      botName: name(labels.bot),
      groupName: nameOrNull(labels.group),
      agentMessage: fields({ fromBotName: name("") }),
    }),
    searchHit: searchHit(labels),
    identity: fields({ botName: name(labels.bot) }),
    channel: fields({ name: name(labels.group) }),
    connection: fields({ peerBotName: name(labels.bot), peerOwnerLabel: name(labels.owner) }),
    ticketComment: (comment: unknown) => {
      const isFromBot = isRecord(comment) && Boolean(comment.authorBotId);
      return fields({ authorName: name(isFromBot ? labels.bot : labels.member) })(comment);
    },
    computer: fields({ busyBotName: nameOrNull(labels.bot) }),
  };
}

export type NamedRecords = ReturnType<typeof namedRecords>;
