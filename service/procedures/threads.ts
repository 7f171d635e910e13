/*
 * Handles what a client does with one thread: reading and following it, sending, reacting,
 * answering, stopping, clearing and marking it as read. Each procedure first resolves the thread
 * through threadFor and then works with that thread or its id. Sending posts the message, starts a
 * run for each bot addressed and records the first run under the request's nonce. Reactions use
 * the same table of accepted requests, so that a repeated one isn't posted again.
 */
import type { ThreadsSendInput } from "#contract/catalogue/send-input.ts";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { resolveGroupTargetBotIds } from "#shared/composer/group-targets.ts";
import { callIdFromClientNonce } from "#shared/voice/call-nonces.ts";
import { failing } from "../agent/steps.ts";
import { refusalFor } from "../agent/turns.ts";
import { type ArtifactRow, artifactBlock } from "../artifacts.ts";
import { notFound, ok, type Procedures, type Service, threadFor } from "../context.ts";
import { modelSettings } from "../models/model-settings.ts";
import type { Thread } from "../threads.ts";
import { callTurn } from "../voice/calls.ts";

/** The answer to a message that was accepted: the same nonce gets it again. */
interface Accepted {
  /**
   * For a message, the user's id and the client's nonce; for a reaction, the user's id, the
   * message's id and the reaction. The user's id in front keeps equal nonces of two people apart.
   */
  id: string;
  taskId: string;
  runId: string;
  seq: number;
}

/** A fault ordered for "message nonce" leaves that out of a message, as some servers always do. */
export function threadProcedures(service: Service) {
  const { store, chats, threads, runner, faults } = service;
  const models = modelSettings(service);
  const accepted = store.table<Accepted>("accepted");
  const artifacts = store.table<ArtifactRow>("artifacts");

  function attachment(thread: Thread, id: string) {
    const artifact = artifacts.get(id);
    // An artifact of another thread gets the same answer as an unknown id.
    return artifact?.threadId === thread.id ? artifact : notFound("This attachment");
  }

  /** The bots that answer: in a group those that are mentioned, else the first. */
  function addressees(thread: Thread, { text = "", mentions = [] }: ThreadsSendInput) {
    // Mentions come as bare ids or as objects with an id, and both are brought down to ids. A bot
    // without a row stays a member under an empty name.
    return resolveGroupTargetBotIds({
      members: thread.botIds.map((id) => ({ id, name: chats.bots.get(id)?.name ?? "" })),
      text,
      explicitMentions: mentions.map((each) => (typeof each === "string" ? each : each.id)),
    });
  }

  return {
    threads: {
      get({ input, context }) {
        const thread = threadFor(service, context, input);
        const { groupId, botIds } = thread;
        // An id whose bot is gone adds an empty array, which flatMap drops, so the members can be
        // fewer than the ids.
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
        // The stream ends with whichever comes first, the request or the session. AbortSignal.any
        // takes only signals, so a missing one has to be filtered out.
        const ends = [signal, context.sessionEnd].filter((end) => end !== undefined);
        return threads.follow(thread.id, input.cursor, AbortSignal.any(ends));
      },
      send({ input, context }) {
        const thread = threadFor(service, context, input);
        const nonce = `${context.user.id} ${input.clientNonce}`;
        // Stands before the checks, so that a repeated request gets its first answer even if the
        // message would be refused by now. Without a client nonce nothing is looked up, and each
        // request counts as new.
        const before = input.clientNonce ? accepted.get(nonce) : undefined;
        if (before) return before;
        const refusal = refusalFor(input);
        if (refusal) throw refusal;
        // A failure returned here doesn't turn the message away. It is posted all the same, and
        // each run started for it gets a turn that fails with this failure.
        const failure = models.checkForRun(context);
        const { text = "", artifactIds = [], replyToMessageId, replyQuote } = input;
        if (replyToMessageId && !threads.findMessage(thread.id, replyToMessageId))
          notFound("This message");
        // Attachments are looked up before anything is written, so an unknown one leaves no
        // half-sent message behind.
        const blocks: MessageBlock[] = artifactIds.map((id) =>
          artifactBlock(attachment(thread, id), input.imageHandling),
        );
        // Text of nothing but white space adds no block. Other text is kept untrimmed and comes
        // after the attachments.
        if (text.trim()) blocks.push({ kind: "text", text });
        // In a group a nonce is never read as that of a call, so no message there becomes a spoken
        // turn.
        const callId = thread.groupId ? undefined : callIdFromClientNonce(input.clientNonce);
        const spoken = callId ? callTurn(threads, thread, callId, text) : undefined;
        return store.together(() => {
          const role = "user";
          // What a spoken turn brings is spread last and so replaces fields of the same name above
          // it.
          const { seq } = threads.post(thread, {
            role,
            blocks,
            replyToMessageId,
            replyQuote,
            clientNonce: faults.take("message nonce") ? undefined : input.clientNonce,
            ...spoken?.message,
          });
          // Senders have seen their own message, so their mark moves up to it at once.
          threads.markRead(thread.id, context.user.id, seq);
          const runs = addressees(thread, input).map((botId) =>
            runner.start({
              thread,
              botId,
              userId: context.user.id,
              text,
              ...spoken?.run,
              ...(failure && { turn: failing(failure) }),
            }),
          );
          // A group message may start several runs, but the answer names only the first. This
          // relies on addressees giving at least one bot.
          const { id: runId, taskId } = runs[0]!;
          return accepted.save({ id: nonce, taskId, runId, seq });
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
      /** A reaction is a reply that consists of it alone. Each person gives each one once. */
      react({ input: { messageId, reaction, ...target }, context }) {
        const thread = threadFor(service, context, target);
        if (!threads.findMessage(thread.id, messageId)) notFound("This message");
        const id = `${context.user.id} ${messageId} ${reaction}`;
        // The same reaction by the same person to the same message ends here without a second
        // post. Another reaction has another id and goes through.
        if (accepted.get(id)) return ok;
        store.together(() => {
          const blocks: MessageBlock[] = [{ kind: "text", text: reaction }];
          const { seq } = threads.post(thread, {
            role: "user",
            blocks,
            replyToMessageId: messageId,
          });
          // A reaction starts no run, so its own id fills the places of the task and the run.
          accepted.save({ id, taskId: id, runId: id, seq });
        });
        return ok;
      },
      async clear({ input, context }) {
        const thread = threadFor(service, context, input);
        // Waits for the runner to stop before clearing, or a run still under way could write into
        // the emptied thread.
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
