/*
 * Declares the calls on one thread: reading it, following its events, writing to it, and answering
 * a bot's questions or calls. `head` and `subscribe` share the cursor schema, so a position from
 * the first is valid input for the second. Most calls accept a bot or a group as target, but the
 * call procedures accept a bot alone.
 */
import { eventIterator, oc } from "@orpc/contract";
import { z } from "zod";
import { ProductEventSchema } from "../messages/events.ts";
import { ThreadMessagePageSchema, ThreadSnapshotSchema } from "../messages/message.ts";
import { Id, MessageReactionSchema } from "../primitives.ts";
import { LOGIN_FIELD_LIMIT, LoginFieldInput } from "../tools/logins.ts";
import { ThreadsSendInput } from "./send-input.ts";
import { BotTargetInput, ChatTargetInput, ClientNonce, Ok } from "./targets.ts";

/** The last event that a snapshot contains. -1 stands before the first. */
const cursor = z.int().min(-1);

/**
 * A colon is refused anywhere in the id: "a-1" passes and "a:1" does not.
 */
const callId = z
  .string()
  .min(1)
  .max(200)
  .regex(/^[^:]+$/);

/**
 * Everything beyond the target is optional, so naming just the thread is a valid request.
 */
const MessagesInput = ChatTargetInput.extend({
  before: z.int().min(0).optional(),
  includePeerRuns: z.boolean().optional(),
  includePeerReceipts: z.boolean().optional(),
  around: z.object({ messageId: Id.optional(), seq: z.int().min(0).optional() }).optional(),
});

const Sent = z.object({
  taskId: Id,
  runId: Id,
  /** The place of the accepted message in its thread. */
  seq: z.int(),
  runIds: z.array(Id).optional(),
});

/**
 * The nonce is required here, whereas sending, following up and answering leave it optional.
 */
const ReactInput = ChatTargetInput.extend({
  messageId: Id,
  reaction: MessageReactionSchema,
  clientNonce: ClientNonce,
});

const FollowUpInput = ChatTargetInput.extend({
  text: z.string().min(1),
  clientNonce: ClientNonce.optional(),
});

/**
 * The duration is in whole seconds and ends at one week: 7 × 86,400 = 604,800. It may be left out.
 */
const EndCallInput = BotTargetInput.extend({
  callId,
  durationSeconds: z.int().min(0).max(604_800).optional(),
});

const DeclineCallInput = BotTargetInput.extend({
  callId,
  outcome: z.enum(["declined", "missed"]),
});

/** The answer to what a bot asked in a run, or its dismissal. */
const AnswerInput = ChatTargetInput.extend({
  runId: Id,
  messageId: Id,
  answer: z.string(),
  clientNonce: ClientNonce.optional(),
  fields: z.array(LoginFieldInput).min(1).max(LOGIN_FIELD_LIMIT).optional(),
  username: z.string().min(1).max(512).optional(),
  dismiss: z.literal(true).optional(),
}).refine(
  ({ answer, clientNonce, fields, username, dismiss }) => {
    // A dismissal stands alone. `answer` is a required string, so it must be sent as "", and even
    // a nonce makes the input fail.
    if (dismiss) return !answer && !clientNonce && !fields && !username;
    // Filled-in fields replace the text answer, which must again be "". A nonce may still come
    // along.
    if (fields) return !answer && !username;
    // Without a dismissal or fields the text is the answer and can't be empty; a username may
    // accompany it.
    return answer !== "";
  },
  { error: "Send either an answer or a dismissal" },
);

export const threads = {
  head: oc.input(ChatTargetInput).output(z.object({ threadId: Id, cursor })),
  get: oc.input(ChatTargetInput).output(ThreadSnapshotSchema),
  messages: oc.input(MessagesInput).output(ThreadMessagePageSchema),
  subscribe: oc.input(ChatTargetInput.extend({ cursor })).output(eventIterator(ProductEventSchema)),
  send: oc.input(ThreadsSendInput).output(Sent),
  react: oc.input(ReactInput).output(Ok.extend({ runIds: z.array(Id).optional() })),
  stop: oc.input(ChatTargetInput).output(Ok),
  followUp: oc.input(FollowUpInput).output(Ok),
  endCall: oc.input(EndCallInput).output(Ok),
  answerCall: oc
    .input(BotTargetInput.extend({ callId }))
    .output(z.object({ opening: z.string(), reason: z.string() })),
  declineCall: oc.input(DeclineCallInput).output(Ok),
  clear: oc.input(ChatTargetInput).output(Ok),
  answer: oc.input(AnswerInput).output(Ok),
  markRead: oc.input(ChatTargetInput).output(Ok.extend({ unreadAfterSeq: z.int().nullable() })),
  markUnread: oc.input(ChatTargetInput.extend({ messageId: Id.optional() })).output(Ok),
};
