import { randomUUID } from "node:crypto";
import type { ArtifactWithContent } from "#contract/messages/artifacts.ts";
import { notFound, type Procedures, type Service, threadFor } from "../context.ts";

export type ArtifactRow = ArtifactWithContent & { threadId: string; nonce: string };

/** The files of a chat. */
export function artifactProcedures(service: Service) {
  const artifacts = service.store.table<ArtifactRow>("artifacts");
  const toArtifact = ({ threadId, nonce, ...artifact }: ArtifactRow) => artifact;

  return {
    artifacts: {
      create({ input, context }) {
        const { id: threadId } = threadFor(service, context, input);
        const nonce = `${context.user.id} ${input.clientNonce ?? randomUUID()}`;
        const before = artifacts.list().find((artifact) => artifact.nonce === nonce);
        if (before) return toArtifact(before);
        const { name, mimeType, contentBase64, description } = input;
        const row = artifacts.save({
          id: randomUUID(),
          threadId,
          nonce,
          botId: input.botId ?? null,
          groupId: input.groupId ?? null,
          runId: null,
          name,
          description: description ?? null,
          mimeType,
          size: Buffer.from(contentBase64, "base64").length,
          version: 1,
          createdAt: new Date().toISOString(),
          contentBase64,
        });
        return toArtifact(row);
      },
      get({ input, context }) {
        const { id } = threadFor(service, context, input);
        const artifact = artifacts.get(input.artifactId);
        return artifact?.threadId === id ? toArtifact(artifact) : notFound("This file");
      },
    },
  } satisfies Procedures;
}
