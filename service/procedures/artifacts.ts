/*
 * Stores the files of chats and gives them out by chat, by id or for a whole space. Versions of a
 * file are separate rows that form a family, and the newest is taken to be the last in the table's
 * order. Access is decided through the chat: either the caller's thread has to match, or the
 * file's chat has to be found in the caller's space.
 */
import { randomUUID } from "node:crypto";
import { type ArtifactRow, newArtifact } from "../artifacts.ts";
import {
  type Context,
  notFound,
  ok,
  type Procedures,
  type Service,
  threadFor,
} from "../context.ts";

/**
 * Drops the fields that are for the server's own use, so rows should pass through here before they
 * go out.
 */
const toArtifact = ({ threadId, nonce, familyId, ...artifact }: ArtifactRow) => artifact;

/**
 * A row without a familyId counts under its own id, which later versions can name as theirs.
 */
const familyOf = ({ familyId, id }: ArtifactRow) => familyId ?? id;

/** Orders the list. As a cursor it still holds when its own row has been removed. */
const placeOf = ({ createdAt, id }: ArtifactRow) => `${createdAt} ${id}`;

/** The files of a chat, and those of a whole space. */
export function artifactProcedures(service: Service) {
  const artifacts = service.store.table<ArtifactRow>("artifacts");

  const isInSpace = ({ botId, groupId }: ArtifactRow, { space }: Context) =>
    service.chats.findThread(space, { botId: botId ?? "", groupId: groupId ?? "" }) !== undefined;

  function find(id: string, context: Context) {
    const artifact = artifacts.get(id);
    return artifact && isInSpace(artifact, context) ? artifact : notFound("This file");
  }

  /** Newest first. The id of any version will do. */
  function versionsOf(id: string, context: Context) {
    const family = familyOf(find(id, context));
    return artifacts
      .list()
      .filter((each) => familyOf(each) === family)
      .toReversed();
  }

  return {
    artifacts: {
      create({ input, context }) {
        const thread = threadFor(service, context, input);
        // With a clientNonce, a repeated create gives back the first file and ignores the new
        // content. The user's id in front keeps two people with the same nonce apart.
        const nonce = `${context.user.id} ${input.clientNonce ?? randomUUID()}`;
        const before = artifacts.list().find((artifact) => artifact.nonce === nonce);
        if (before) return toArtifact(before);
        const { description = null } = input;
        return toArtifact(artifacts.save({ ...newArtifact(thread, input), description, nonce }));
      },
      get({ input, context }) {
        const { id } = threadFor(service, context, input);
        const artifact = artifacts.get(input.artifactId);
        // A file from another chat is refused even if that chat is in the same space.
        return artifact?.threadId === id ? toArtifact(artifact) : notFound("This file");
      },
      getById: ({ input, context }) => toArtifact(find(input.artifactId, context)),
      listVersions: ({ input, context }) =>
        versionsOf(input.familyId, context).map(({ id, version, name, createdAt }) => ({
          id,
          version,
          name,
          createdAt,
        })),
      listSpace({ input: { botId, cursor, limit = 30 }, context }) {
        const rows = artifacts
          .list()
          .filter((each) => isInSpace(each, context) && (!botId || each.botId === botId));
        const newest = [...Map.groupBy(rows, familyOf).values()]
          .map((versions) => ({ row: versions.at(-1)!, versionCount: versions.length }))
          .filter(({ row }) => !cursor || placeOf(row) < cursor)
          .toSorted((one, other) => (placeOf(one.row) < placeOf(other.row) ? 1 : -1));
        // With a limit of 30 and 31 files left, the page has 30 and the cursor is the place of the
        // last one. With exactly 30 left it is null.
        const page = newest.slice(0, limit);
        return {
          items: page.map(({ row, versionCount }) => {
            const { contentBase64, ...artifact } = toArtifact(row);
            return { ...artifact, versionCount };
          }),
          nextCursor: newest.length > limit ? placeOf(page.at(-1)!.row) : null,
        };
      },
      remove({ input, context }) {
        const versions = versionsOf(input.artifactId, context);
        // Any version's id removes the whole family, in one step of the store.
        service.store.together(() => versions.map(({ id }) => artifacts.remove(id)));
        return ok;
      },
    },
  } satisfies Procedures;
}
