/*
 * Describes stored files in three sizes: a short entry for a version, the full record, and the
 * record together with its content.
 */
import { z } from "zod";
import { Id } from "../primitives.ts";

/**
 * The schemas below don't apply these two limits; they take names and descriptions of any length.
 */
export const ARTIFACT_NAME_MAX_LENGTH = 255;
export const ARTIFACT_DESCRIPTION_MAX_LENGTH = 280;

/** One version of a file that the service keeps for a bot or a group. */
export const ArtifactSchema = z.object({
  id: Id,
  botId: Id.nullable(),
  groupId: Id.nullable(),
  runId: Id.nullable(),
  name: z.string(),
  description: z.string().nullable(),
  mimeType: z.string(),
  size: z.int(),
  version: z.int(),
  createdAt: z.string(),
});
export type Artifact = z.infer<typeof ArtifactSchema>;

export const ArtifactVersionSchema = z.object({
  id: Id,
  version: z.int(),
  name: z.string(),
  createdAt: z.string(),
});
export type ArtifactVersion = z.infer<typeof ArtifactVersionSchema>;

/**
 * Base64 takes four characters for three bytes, so the string is about a third longer than the
 * content.
 */
export const ArtifactWithContentSchema = ArtifactSchema.extend({ contentBase64: z.string() });
export type ArtifactWithContent = z.infer<typeof ArtifactWithContentSchema>;
