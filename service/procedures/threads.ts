import type { MessageBlock } from "#contract/messages/blocks.ts";
import { refusalFor } from "../agent/turns.ts";
import { type ArtifactRow, artifactBlock } from "../artifacts.ts";
import { notFound, ok, type Procedures, type Service, threadFor } from "../context.ts";
import type { Thread } from "../threads.ts";

/** The answer to a message that was accepted: the same nonce gets it again. */
interface Accepted {
  id: string;
  taskId: string;
  runId: string;
  seq: number;
}

export function threadProcedures(service: Service) {
  const { store, chats, threads, runner } = service;
  const accepted = store.table<Accepted>("accepted");
  const artifacts = store.table<ArtifactRow>("artifacts");

  return {
    threads: {
      get({ input, context }) {
        const thread = threadFor(service, context, input);
        const { groupId, botIds } = thread;
        const bots = botIds.flatMap((id) => chats.bots.get(id) ?? []);
        return {
          ...threads.snapshot(thread),
          ...(groupId
            ? { groupId, groupName: chats.groups.get(groupId)?.name }
            : { botId: botIds[0] }),
          members: bots.map((bot) => chats.toMember(bot, thread.id)),
        };
      },
      messages({ input, context }) {
        const { id } = threadFor(service, context, input);
        return input.around
          ? threads.pageAround(id, input.around)
          : threads.pageBefore(id, input.before);
      },
      // Not a generator itself: what is refused has to be refused before the stream begins.
      subscribe({ input, context, signal }) {
        const thread = threadFor(service, context, input);
        return threads.follow(thread.id, input.cursor, signal);
      },
      send({ input, context }) {
        const thread = threadFor(service, context, input);
        const nonce = `${context.user.id} ${input.clientNonce}`;
        const before = input.clientNonce ? accepted.get(nonce) : undefined;
        if (before) return before;
        const refusal = refusalFor(input);
        if (refusal) throw refusal;
        const { text = "", artifactIds = [], mentions = [], replyToMessageId, replyQuote } = input;
        const blocks: MessageBlock[] = artifactIds.map((id) =>
          artifactBlock(artifacts.get(id) ?? notFound("This attachment"), input.imageHandling),
        );
        if (text.trim()) blocks.push({ kind: "text", text });
        return store.together(() => {
          const role = "user";
          const { seq } = threads.post(thread, { role, blocks, replyToMessageId, replyQuote });
          threads.markRead(thread.id, context.user.id, seq);
          const targets = mentions.map((each) =>
            typeof each === "string" ? { kind: "bot", id: each } : each,
          );
          const botId = addressee(thread, targets);
          const run = runner.start({ thread, botId, userId: context.user.id, text });
          return accepted.save({ id: nonce, taskId: run.taskId, runId: run.id, seq });
        });
      },
      answer({ input, context }) {
        const thread = threadFor(service, context, input);
        return runner.answer(thread.id, input) ? ok : notFound("This question");
      },
      async stop({ input, context }) {
        await runner.stop(threadFor(service, context, input).id);
        return ok;
      },
      /** A reaction is a reply that consists of it alone. */
      react({ input: { messageId, reaction, clientNonce, ...target }, context }) {
        const thread = threadFor(service, context, target);
        if (threads.messages.get(messageId)?.threadId !== thread.id) notFound("This message");
        const id = `${context.user.id} ${clientNonce}`;
        if (accepted.get(id)) return ok;
        store.together(() => {
          const blocks: MessageBlock[] = [{ kind: "text", text: reaction }];
          const { seq } = threads.post(thread, {
            role: "user",
            blocks,
            replyToMessageId: messageId,
          });
          accepted.save({ id, taskId: id, runId: id, seq });
        });
        return ok;
      },
      async clear({ input, context }) {
        const thread = threadFor(service, context, input);
        await runner.stop(thread.id);
        threads.clear(thread);
        return ok;
      },
      markRead({ input, context }) {
        const { id } = threadFor(service, context, input);
        return { ...ok, unreadAfterSeq: threads.markRead(id, context.user.id) };
      },
      markUnread({ input, context }) {
        const { id } = threadFor(service, context, input);
        threads.markUnread(id, context.user.id, input.messageId);
        return ok;
      },
    },
  } satisfies Procedures;
}

/** In a group the first bot that is mentioned answers, else the first of all. */
function addressee(thread: Thread, mentions: { kind: string; id: string }[]) {
  const mentioned = mentions.find(({ id }) => thread.botIds.includes(id));
  return mentioned?.id ?? thread.botIds[0]!;
}
