import { z } from "zod";
import { ConnectionCatalogItemSchema, ConnectionSchema } from "#contract/tools/connections.ts";
import { type FilePath, files } from "#platform/device/files.ts";
import type { IntegrationsScope } from "./cache-scope.ts";

const IntegrationsSchema = z.object({
  catalog: z.array(ConnectionCatalogItemSchema),
  connections: z.array(ConnectionSchema),
});
export type SavedIntegrations = z.infer<typeof IntegrationsSchema>;

const StoredSchema = IntegrationsSchema.extend({ key: z.string() });

type Owner = Pick<IntegrationsScope, "apiBase" | "userId" | "spaceId">;

/** Repeated in the file, since a file system may not tell all names apart. */
const keyOf = ({ apiBase, userId, spaceId }: Owner) => JSON.stringify([apiBase, userId, spaceId]);

function pathOf({ apiBase, userId, spaceId }: Owner): FilePath {
  const segments = [apiBase, `user-${userId}`, `${spaceId}.json`].map(encodeURIComponent);
  return `cache/integrations-v1/${segments.join("/")}`;
}

/** Null when there is none, or when any of it can't be read. */
export function readIntegrationsCache(scope: Owner): SavedIntegrations | null {
  try {
    const path = pathOf(scope);
    if (!files.exists(path)) return null;
    const { key, ...lists } = StoredSchema.parse(JSON.parse(files.readText(path)));
    return key === keyOf(scope) ? lists : null;
  } catch {
    return null;
  }
}

/** Outlives the session. The caller has made sure that the scope is still current. */
export function writeIntegrationsCache(scope: Owner, lists: SavedIntegrations): void {
  try {
    files.writeText(pathOf(scope), JSON.stringify({ key: keyOf(scope), ...lists }));
  } catch {
    // Then the next visit waits for the server.
  }
}
