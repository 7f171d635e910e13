import { t } from "#i18n/t.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration, loadSessionToken } from "../session/session.ts";
import { selectedSpaceId } from "../session/space.ts";
import { buildHeaders } from "./client-build.ts";

export const SPACE_HEADER = "x-tovela-space-id";

/** Which server, person and space requests concern that are sent later or belong together. */
export interface ApiRequestContext {
  apiBase: string;
  headers: Readonly<Record<string, string>>;
  sessionGeneration: number;
}

/** Null or "" for no space, nothing for the selected one. */
export async function authHeaders(spaceId?: string | null): Promise<Record<string, string>> {
  // Before the token is read: the person may select another space meanwhile.
  const space = spaceId === undefined ? selectedSpaceId() : spaceId;
  const token = await loadSessionToken();
  return {
    ...buildHeaders(),
    ...(token && { authorization: `Bearer ${token}` }),
    ...(space && { [SPACE_HEADER]: space }),
  };
}

/** Fails when server or session change while it is made. */
export async function captureApiRequestContext(
  spaceId?: string | null,
): Promise<ApiRequestContext> {
  const sessionGeneration = currentSessionGeneration();
  const apiBase = currentApiBase();
  const headers = await authHeaders(spaceId);
  if (currentApiBase() !== apiBase) {
    throw new Error(t("The server changed while starting the request"));
  }
  if (currentSessionGeneration() !== sessionGeneration) {
    throw new Error(t("Something went wrong. Try again."));
  }
  return { apiBase, headers, sessionGeneration };
}

/** Calls with the same key share one question about AI data. */
export function aiConsentCoalesceKey({ apiBase, headers }: ApiRequestContext): string {
  return `${apiBase}\0${headers[SPACE_HEADER] ?? ""}`;
}
