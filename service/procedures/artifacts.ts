import { randomUUID } from "node:crypto";
import { type ArtifactRow, newArtifact } from "../artifacts.ts";
import { notFound, type Procedures, type Service, threadFor } from "../context.ts";

const toArtifact = ({ threadId, nonce, ...artifact }: ArtifactRow) => artifact;

/** The files of a chat. */
export function artifactProcedures(service: Service) {
  const artifacts = service.store.table<ArtifactRow>("artifacts");

  return {
    artifacts: {
      create({ input, context }) {
        const thread = threadFor(service, context, input);
        const nonce = `${context.user.id} ${input.clientNonce ?? randomUUID()}`;
        const before = artifacts.list().find((artifact) => artifact.nonce === nonce);
        if (before) return toArtifact(before);
        const { description = null } = input;
        return toArtifact(artifacts.save({ ...newArtifact(thread, input), description, nonce }));
      },
      get({ input, context }) {
        const { id } = threadFor(service, context, input);
        const artifact = artifacts.get(input.artifactId);
        return artifact?.threadId === id ? toArtifact(artifact) : notFound("This file");
      },
    },
  } satisfies Procedures;
}
