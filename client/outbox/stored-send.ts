import { asRecord } from "#shared/net/as-record.ts";
import type {
  UnsentAttachment,
  UnsentSend,
  UnsentSendPayload,
  UnsentSendState,
} from "./unsent-send.ts";

export type StoredFile = Pick<UnsentAttachment, "id" | "name" | "mimeType" | "place">;

/** A message as it lies on the disk: without the content of its files, which lie beside it. */
export interface StoredSend extends Omit<
  UnsentSend,
  "payload" | "artifactIds" | "state" | "acceptedSeq"
> {
  readonly payload: Omit<UnsentSendPayload, "attachments"> & {
    readonly attachments: readonly StoredFile[];
  };
  readonly artifactIds: readonly (readonly [string, string])[];
  readonly state: Exclude<UnsentSendState, "pending">;
}

const isText = (value: unknown): value is string => typeof value === "string";

const isListOf = (isSound: (item: unknown) => boolean, value: unknown) =>
  Array.isArray(value) && value.every(isSound);

function isAttachment(value: unknown) {
  const { id, name, mimeType, place = 0 } = asRecord(value);
  return isText(id) && isText(name) && isText(mimeType) && Number.isInteger(place);
}

const isPair = (value: unknown) =>
  Array.isArray(value) && value.length === 2 && value.every(isText);

/**
 * Whether it has all that its delivery and its bubble build on. No schema says so: those are slow to
 * load, and the outbox is read at every start.
 */
export function isStoredSend(value: unknown): value is StoredSend {
  const { payload, clientNonce, artifactIds, state, spaceId, missing = [] } = asRecord(value);
  const { originThreadKey, displayText, replyPreview, plan, attachments } = asRecord(payload);
  const { routineIds, mentionPayload } = asRecord(plan);
  return (
    isText(clientNonce) &&
    /^[A-Za-z0-9_-]{1,200}$/.test(clientNonce) && // it names a folder
    (state === "queued" || state === "failed" || state === "refused") &&
    (spaceId === null || isText(spaceId)) &&
    isText(originThreadKey) &&
    isText(displayText) &&
    isText(replyPreview ?? "") &&
    isListOf(isText, routineIds) &&
    Array.isArray(mentionPayload) &&
    isListOf(isAttachment, attachments) &&
    isListOf(isPair, artifactIds) &&
    isListOf(isText, missing)
  );
}
