/*
 * Keeps the messages of all chats and tells their followers about each change. Whatever changes a
 * message appends an event to the thread's log and writes the table within one `store.together`,
 * and the number of the creating event becomes the message's place in the thread. Reading goes
 * through lists in memory, which are filled from the table at the start and must stay sorted by
 * that number. A reply that is still being written isn't in the table: it is rebuilt from the log
 * for as long as its run is active.
 */
import { randomUUID } from "node:crypto";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import { type ProductEvent, ProductEventSchema } from "#contract/messages/events.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";
import type { Run } from "#contract/messages/runs.ts";
import { projectMessages } from "#shared/server/thread/projection.ts";
import { nameDiagrams } from "#shared/text/diagrams.ts";
import { truncatedPlainText } from "#shared/text/plain-text.ts";
import { replyAttachment } from "#shared/thread/replies.ts";
import type { Store } from "./store.ts";

const pageSize = 30;

/** The conversation of one chat. A bot's own has that one bot. */
export interface Thread {
  id: string;
  spaceId: string;
  groupId?: string;
  /**
   * The first one stands in as the origin of events that name no bot.
   */
  botIds: string[];
}

/** A run, and where in the log it began. */
export type RunRow = Run & { afterSeq: number };

/**
 * What a caller decides about a message. `post` adds the id, the number, the thread and the reply
 * preview.
 */
export type NewMessage = Pick<ThreadMessage, "blocks" | "role"> &
  Partial<
    Pick<
      ThreadMessage,
      "botId" | "callId" | "clientNonce" | "createdAt" | "replyQuote" | "replyToMessageId" | "runId"
    >
  >;

interface EventOrigin {
  botId?: string | undefined;
  runId?: string | undefined;
  /** For the conversations that a new account finds. */
  createdAt?: string | undefined;
}

/**
 * How far one person has read in one thread. Messages up to and including `seq` count as read.
 */
interface ReadMark {
  id: string;
  seq: number;
}

export type Threads = ReturnType<typeof createThreads>;

export function createThreads(store: Store) {
  const messages = store.table<ThreadMessage>("messages");
  const runs = store.table<RunRow>("runs");
  const reads = store.table<ReadMark>("reads");
  const byThread = new Map<string, ThreadMessage[]>();
  // Sorting once is enough, because later messages get higher numbers and go to the end.
  for (const message of messages.list().toSorted((a, b) => a.seq - b.seq)) keep(message);

  // Only appends, so messages have to come in rising order. `indexFrom` and the pages rely on
  // that.
  function keep(message: ThreadMessage) {
    const list = byThread.get(message.threadId);
    if (list) list.push(message);
    else byThread.set(message.threadId, [message]);
  }

  // For a thread with messages this is the list itself and not a copy, so callers must not change
  // it.
  const messagesOf = (threadId: string) => byThread.get(threadId) ?? [];
  /** Ids come from callers, so a message is only ever looked up in its own thread. */
  const findMessage = (threadId: string, id = "") => {
    const message = messages.get(id);
    return message?.threadId === threadId ? message : undefined;
  };
  /** Oldest first. */
  const runsOf = (threadId: string) =>
    runs
      .list()
      .filter((run) => run.threadId === threadId)
      .toSorted((a, b) => a.afterSeq - b.afterSeq);
  const activeRuns = (threadId: string) => runsOf(threadId).filter(isActive);

  // A payload that has to contain its own number is given as a function, since the number is known
  // only while appending. An undefined `createdAt` takes the default, so `post` can pass its own
  // on unchecked.
  function emit(
    thread: Thread,
    type: ProductEvent["type"],
    payload: object | ((seq: number) => object),
    { createdAt = new Date().toISOString(), ...from }: EventOrigin = {},
  ) {
    // Checked here, where the script that made it fails: a bad event would end every stream.
    return store.events.append(thread.id, (seq) =>
      ProductEventSchema.parse({
        id: randomUUID(),
        spaceId: thread.spaceId,
        threadId: thread.id,
        botId: from.botId ?? thread.botIds[0],
        runId: from.runId,
        seq,
        type,
        createdAt,
        payload: typeof payload === "function" ? payload(seq) : payload,
      }),
    );
  }

  function post(thread: Thread, message: NewMessage): ThreadMessage {
    return store.together(() => {
      // These three belong to the event itself and stay out of its payload.
      const { botId, runId, createdAt, ...own } = message;
      // Made once, at the time of posting: a later change to the quoted message doesn't reach this
      // preview.
      const content = { ...own, replyPreview: replyPreview(thread, message) };
      const id = randomUUID();
      const details = (seq: number) => ({ messageId: id, seq, ...content });
      // Goes before saving, because the message takes its number and time from the event.
      const event = emit(thread, "thread.message.created", details, { botId, runId, createdAt });
      const stored: ThreadMessage = {
        ...content,
        id,
        threadId: thread.id,
        seq: event.seq,
        botId,
        runId,
        createdAt: event.createdAt,
      };
      keep(messages.save(stored));
      return stored;
    });
  }

  function replyPreview(thread: Thread, { replyToMessageId }: NewMessage) {
    const target = findMessage(thread.id, replyToMessageId);
    // A target that was cleared or lies in another thread only costs the preview. The message is
    // still posted.
    if (!target) return undefined;
    const { role, botId, blocks } = target;
    return { role, botId, text: previewOf(blocks), attachment: replyAttachment(blocks) };
  }

  /** Changes what a message shows, such as a question that was answered. */
  function revise(thread: Thread, message: ThreadMessage, blocks: MessageBlock[]) {
    store.together(() => {
      // This is the message's own number and not that of the new event, so it keeps its place.
      const { id, seq, role, botId, runId } = message;
      const payload = { messageId: id, seq, role, blocks };
      emit(thread, "thread.message.updated", payload, { botId, runId });
      // The lists in memory aren't touched here. They show the new blocks only if this is the very
      // object they hold.
      message.blocks = blocks;
      messages.save(message);
    });
  }

  function clear(thread: Thread) {
    store.together(() => {
      // Only messages go. The log stays and its numbers run on, so a follower's cursor remains
      // good and the event below reaches it.
      for (const { id } of messagesOf(thread.id)) messages.remove(id);
      byThread.delete(thread.id);
      emit(thread, "thread.cleared", {});
    });
  }

  /** The replies that are being written, as the events since the start of their runs build them. */
  function liveMessages(threadId: string) {
    const active = activeRuns(threadId);
    if (active.length === 0) return [];
    // With runs that began after 12 and 30, reading starts after 12. The early return above
    // matters, as the minimum of nothing would be Infinity.
    const start = Math.min(...active.map(({ afterSeq }) => afterSeq));
    const events = store.events.read<ProductEvent>(threadId, start);
    // The projection also yields messages that are already stored. The prefixes pick out those in
    // progress, so that a snapshot doesn't show a message twice.
    return projectMessages(events, active).filter(({ id }) => /^(progress|subagent):/.test(id));
  }

  // Everything is read without a pause in between, so no event can slip in between the messages
  // and `cursor`, and a client can follow from there without a gap.
  function snapshot(thread: Thread) {
    const active = activeRuns(thread.id).map(toRun);
    // If the newest run failed, it is reported even while an older one is active. Otherwise the
    // newest active run is, or null.
    const last = lastRun(thread.id);
    const { messages: newest, olderCursor } = pageBefore(thread.id);
    return {
      threadId: thread.id,
      cursor: store.events.head(thread.id),
      messages: [...newest, ...liveMessages(thread.id)],
      olderCursor,
      run: last?.status === "failed" ? toRun(last) : (active.at(-1) ?? null),
      activeRuns: active,
    };
  }

  // `before` itself is not included. If it stands at index 40, the page holds the messages 10 to
  // 39.
  function pageBefore(threadId: string, before = Infinity) {
    const all = messagesOf(threadId);
    const end = before === Infinity ? all.length : indexFrom(all, before);
    return page(threadId, Math.max(0, end - pageSize), end);
  }

  function pageAround(threadId: string, place: { messageId?: string; seq?: number }) {
    const all = messagesOf(threadId);
    // A message that is found wins over a given number. With neither, the newest page is returned.
    const seq = findMessage(threadId, place.messageId)?.seq ?? place.seq;
    if (seq === undefined) return pageBefore(threadId);
    // Puts the place in the middle: for index 40 the page runs from 25 to 54.
    const start = Math.max(0, indexFrom(all, seq) - pageSize / 2);
    const next = all[start + pageSize];
    // Up to this number the page leaves out no message: one less than the first message after it,
    // or the head of the log if there is none.
    const coveredThroughSeq = next ? next.seq - 1 : Math.max(0, store.events.head(threadId));
    return { ...page(threadId, start, start + pageSize), coveredThroughSeq };
  }

  function page(threadId: string, start: number, end: number) {
    const slice = messagesOf(threadId).slice(start, end);
    // The number of the page's first message is what `pageBefore` takes for the next older page.
    // Null means that the thread begins here.
    return { threadId, messages: slice, olderCursor: start > 0 ? (slice[0]?.seq ?? null) : null };
  }

  const lastRun = (threadId: string) => runsOf(threadId).at(-1);

  /** What the list of chats shows of a thread. */
  function summary(threadId: string, userId: string, createdAt: string) {
    const all = messagesOf(threadId);
    const last = all.at(-1);
    // Some cards have no text.
    const lastWords = all.findLast(({ blocks }) => textOf(blocks) !== "");
    return {
      preview: lastWords ? previewOf(lastWords.blocks) : "",
      updatedAt: last?.createdAt ?? createdAt,
      unread: firstUnread(threadId, userId) !== undefined,
    };
  }

  // Without a mark this is -1, which makes the whole thread unread.
  const readSeq = (threadId: string, userId: string) =>
    reads.get(`${userId} ${threadId}`)?.seq ?? -1;

  function firstUnread(threadId: string, userId: string) {
    const seq = readSeq(threadId, userId);
    // With a mark at 7 the search begins at the first message numbered 8 or higher.
    const newer = messagesOf(threadId).slice(indexFrom(messagesOf(threadId), seq + 1));
    // A person's own messages never make a chat unread.
    return newer.find(({ role }) => role === "bot");
  }

  /** Returns where the unread messages began. */
  function markRead(threadId: string, userId: string, seq = store.events.head(threadId)) {
    // Has to be worked out before the new mark is saved, or nothing would be unread any more. Null
    // if nothing was.
    const unreadAfterSeq = firstUnread(threadId, userId) ? readSeq(threadId, userId) : null;
    reads.save({ id: `${userId} ${threadId}`, seq });
    return unreadAfterSeq;
  }

  /** From this message on, else from the last one of a bot. */
  function markUnread(threadId: string, userId: string, messageId = "") {
    const lastOfBot = messagesOf(threadId).findLast(({ role }) => role === "bot");
    const first = findMessage(threadId, messageId) ?? lastOfBot;
    // A mark may also move back: for a message numbered 12 it becomes 11. A thread without any bot
    // message is left as it is if no message was found.
    if (first) markRead(threadId, userId, first.seq - 1);
  }

  return {
    runs,
    messages,
    messagesOf,
    findMessage,
    liveMessages,
    activeRuns,
    lastRun,
    emit,
    post,
    revise,
    clear,
    snapshot,
    pageBefore,
    pageAround,
    summary,
    markRead,
    markUnread,
    follow: (threadId: string, cursor: number, signal?: AbortSignal) =>
      store.events.follow<ProductEvent>(threadId, cursor, signal),
  };
}

/**
 * Where a run began in the log is for use in here, so it is taken off before a run goes out.
 */
const toRun = ({ afterSeq, ...run }: RunRow): Run => run;

/**
 * Counts every status but the three final ones, so a run that waits for an answer is active too.
 */
const isActive = ({ status }: Run) => !["completed", "failed", "cancelled"].includes(status);

/** Where the first message with at least this number stands. */
function indexFrom(messages: ThreadMessage[], seq: number) {
  // Looks for "at least" because other events use up numbers as well, so there may be no message
  // with exactly this one. If all are lower, the result is the length, and a slice from there is
  // empty.
  const index = messages.findIndex((message) => message.seq >= seq);
  return index < 0 ? messages.length : index;
}

/**
 * Diagrams are replaced by a name first, so that their source doesn't fill the 200 characters.
 */
const previewOf = (blocks: MessageBlock[]) =>
  truncatedPlainText(nameDiagrams(textOf(blocks), "Diagram"), 200);

/**
 * Blocks without a text add nothing, so a message made only of such cards gives an empty string,
 * which `summary` skips.
 */
export const textOf = (blocks: MessageBlock[]) =>
  blocks.flatMap((block) => ("text" in block ? block.text : [])).join("\n");
