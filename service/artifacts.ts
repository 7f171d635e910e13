/*
 * Builds the stored row of a file and the message block that shows it. The row holds the content
 * as base64, while the block carries only the id and a short description, so the content has to be
 * fetched by that id.
 */
import { randomUUID } from "node:crypto";
import type { ArtifactWithContent } from "#contract/messages/artifacts.ts";
import { isAttachmentImageMimeType } from "#contract/messages/attachments.ts";
import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { Thread } from "./threads.ts";

export type ArtifactRow = ArtifactWithContent & {
  threadId: string;
  nonce?: string;
  /** The id of its first version. Absent where there is only one. */
  familyId?: string;
};
export type NewFile = Pick<ArtifactWithContent, "contentBase64" | "mimeType" | "name">;

export function newArtifact(
  thread: Thread,
  { name, mimeType, contentBase64 }: NewFile,
): ArtifactRow {
  // A file in a group belongs to the group and names no bot. Otherwise it belongs to the first bot
  // of the thread. The size counts decoded bytes, not characters: "AAAA" has four characters but a
  // size of 3.
  return {
    id: randomUUID(),
    threadId: thread.id,
    botId: thread.groupId ? null : (thread.botIds[0] ?? null),
    groupId: thread.groupId ?? null,
    runId: null,
    name,
    description: null,
    mimeType,
    size: Buffer.from(contentBase64, "base64").length,
    version: 1,
    createdAt: new Date().toISOString(),
    contentBase64,
  };
}

export function artifactBlock(
  { id: artifactId, name, mimeType, size }: ArtifactRow,
  imageHandling?: "confirm" | "file",
): MessageBlock {
  // "file" turns even a picture into a file block. Only file blocks carry the size.
  return isAttachmentImageMimeType(mimeType) && imageHandling !== "file"
    ? { kind: "image", artifactId, name, mimeType }
    : { kind: "file", artifactId, name, mimeType, size };
}
