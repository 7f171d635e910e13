import { type ApiRequestContext, captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { persistedIntegrationsCacheScope } from "#client/saved/cache-scope.ts";
import { artifactCacheSession } from "#client/session/artifact-session.ts";
import {
  currentSession,
  isSessionCurrent,
  type SessionNote,
} from "#client/session/note-session.ts";
import { loadSessionToken } from "#client/session/session.ts";
import type { FilePath } from "#platform/device/files.ts";

/** Ties the work on cached files to one server, session, space and person. */
export interface ArtifactScope extends SessionNote {
  /** Every download of the scope is sent with it. */
  context: ApiRequestContext;
  /** Another session has another folder. The spaces of one person share theirs. */
  folder: FilePath;
}

export function assertCurrent(note: SessionNote): void {
  if (!isSessionCurrent(note)) throw new Error("Artifact session changed");
}

let current: { note: SessionNote; scope: Promise<ArtifactScope> } | undefined;

/** Finds out once for each session and space whose files these are. After a failure the next call asks again. */
export function artifactScope(): Promise<ArtifactScope> {
  if (current && isSessionCurrent(current.note)) return current.scope;
  const note = currentSession();
  const scope = buildScope(note);
  current = { note, scope };
  scope.catch(() => {
    if (current?.scope === scope) current = undefined;
  });
  return scope;
}

async function buildScope(note: SessionNote): Promise<ArtifactScope> {
  const context = await captureApiRequestContext();
  const token = await loadSessionToken();
  assertCurrent(note);
  // What is cached can be shown while the server is away.
  const known = await persistedIntegrationsCacheScope();
  const { userId } = known ?? (await rpc("me", {}, { requestContext: context }));
  assertCurrent(note);
  if (!userId) throw new Error("Missing artifact owner");
  const namespace = await artifactCacheSession(token ?? "");
  assertCurrent(note);
  const owner = `endpoint-${encodeURIComponent(note.apiBase)}/user-${encodeURIComponent(userId)}`;
  return { ...note, context, folder: `cache/artifact-previews/${namespace}/${owner}` };
}
