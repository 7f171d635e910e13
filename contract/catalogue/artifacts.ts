/*
 * Declares how stored files are created, listed, fetched and removed. Listings come per bot, per
 * page of a space or per version family; content travels only in the two fetching replies. One of
 * these needs the chat as well as the artifact's id, the other the id alone.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import {
  ARTIFACT_DESCRIPTION_MAX_LENGTH,
  ARTIFACT_NAME_MAX_LENGTH,
  ArtifactSchema,
  ArtifactVersionSchema,
  ArtifactWithContentSchema,
} from "../messages/artifacts.ts";
import { Id } from "../primitives.ts";
import { BotTargetInput, ChatTargetInput, ClientNonce, Ok } from "./targets.ts";

/**
 * An empty object is valid: bot, cursor and limit are each optional, but a given limit must lie
 * between 1 and 60.
 */
const ListSpaceInput = z.object({
  botId: Id.optional(),
  cursor: z.string().optional(),
  limit: z.int().min(1).max(60).optional(),
});

const SpacePage = z.object({
  items: z.array(ArtifactSchema.extend({ versionCount: z.int() })),
  nextCursor: z.string().nullable(),
});

/**
 * Content must be non-empty base64, so a file of zero bytes, which encodes to "", is refused.
 */
const CreateInput = ChatTargetInput.extend({
  name: z.string().min(1).max(ARTIFACT_NAME_MAX_LENGTH),
  description: z.string().max(ARTIFACT_DESCRIPTION_MAX_LENGTH).optional(),
  mimeType: z.string().min(1),
  contentBase64: z.string().min(1),
  clientNonce: ClientNonce.optional(),
});

/** Files that users and bots store in a thread, with their versions. */
export const artifacts = {
  list: oc.input(BotTargetInput).output(z.array(ArtifactSchema)),
  listSpace: oc.input(ListSpaceInput).output(SpacePage),
  listVersions: oc.input(z.object({ familyId: Id })).output(z.array(ArtifactVersionSchema)),
  create: oc.input(CreateInput).output(ArtifactSchema),
  get: oc.input(ChatTargetInput.extend({ artifactId: Id })).output(ArtifactWithContentSchema),
  getById: oc.input(z.object({ artifactId: Id })).output(ArtifactWithContentSchema),
  remove: oc.input(z.object({ artifactId: Id })).output(Ok),
};
