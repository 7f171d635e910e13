import { asRecord } from "#shared/net/as-record.ts";
import { createListeners } from "#shared/state/listeners.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { isInScope } from "./outbox.ts";
import type {
  EntryRequest,
  UnsentAttachment,
  UnsentSend,
  UnsentSendPayload,
} from "./unsent-send.ts";

const UPLOAD_TIMEOUT_MS = 60_000;

const uploadListeners =
  createListeners<[thread: ThreadTarget, artifactId: string, file: UnsentAttachment]>();

/** The listener hears of every file that the server has got from the person who is signed in. */
export const subscribeUploaded = uploadListeners.subscribe;

/**
 * Runs the routines that the message names, uploads its files and sends it. All requests carry
 * names that stay the same in every attempt, so that the server does nothing twice. Resolves with
 * the number that the server gave the message; with nothing when there was only something to run.
 */
export async function deliverSend(
  payload: UnsentSendPayload,
  entry: UnsentSend,
  request: EntryRequest,
): Promise<number | undefined> {
  const { plan } = payload;
  if (plan.shouldRunRoutines) await runRoutines(plan.routineIds, entry, request);
  if (!plan.shouldSend) return undefined;
  const target = payload.groupTarget
    ? { groupId: payload.groupTarget }
    : { botId: payload.botTarget };
  const artifactIds = await uploadAttachments(payload, entry, target, request);
  const { seq } = asRecord(
    await request("threads/send", {
      ...target,
      clientNonce: entry.clientNonce,
      imageHandling: entry.imageHandling ?? "confirm",
      ...(plan.trimmed && { text: plan.trimmed }),
      ...(plan.mentionPayload.length > 0 && { mentions: plan.mentionPayload }),
      ...(artifactIds.length > 0 && { artifactIds }),
      ...replyFields(payload),
    }),
  );
  if (typeof seq !== "number") throw notAnAnswer();
  return seq;
}

function replyFields({ reroutedToGroup, replyTargetId, replyQuote }: UnsentSendPayload) {
  if (reroutedToGroup || !replyTargetId) return {};
  return { replyToMessageId: replyTargetId, ...(replyQuote && { replyQuote }) };
}

async function runRoutines(ids: readonly string[], entry: UnsentSend, request: EntryRequest) {
  await Promise.all(
    ids.map(async (routineId) => {
      const clientNonce = `routine-mention:${entry.clientNonce}:${routineId}`;
      textField(await request("routines/testRun", { routineId, clientNonce }), "runId");
    }),
  );
}

async function uploadAttachments(
  { attachments }: UnsentSendPayload,
  entry: UnsentSend,
  target: ThreadTarget,
  request: EntryRequest,
): Promise<string[]> {
  const { artifactIds, clientNonce } = entry;
  const uploaded: string[] = [];
  for (const [index, attachment] of attachments.entries()) {
    const { id, name, mimeType, contentBase64, place = index } = attachment;
    let artifactId = artifactIds.get(id);
    if (artifactId === undefined) {
      const file = { name, mimeType, contentBase64, clientNonce: `${clientNonce}:${place}` };
      const options = { timeoutMs: UPLOAD_TIMEOUT_MS };
      const answer = await request("artifacts/create", { ...target, ...file }, options);
      artifactId = textField(answer, "id");
      artifactIds.set(id, artifactId);
      if (isInScope(entry)) uploadListeners.notify(target, artifactId, attachment);
    }
    uploaded.push(artifactId);
  }
  return uploaded;
}

function textField(answer: unknown, field: string): string {
  const value = asRecord(answer)[field];
  if (typeof value !== "string" || value === "") throw notAnAnswer();
  return value;
}

/** Such as the page of a network that first wants people to sign in. */
const notAnAnswer = () => new Error("UNEXPECTED_ANSWER");
