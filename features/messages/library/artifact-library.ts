import { rpc } from "#client/api/rpc.ts";
import type { ProcedureInput, ProcedureOutput } from "#contract/catalogue/procedures.ts";
import type { Artifact } from "#contract/messages/artifacts.ts";
import { t } from "#i18n/t.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { confirmDestructive } from "#ui/settings/confirm-destructive.ts";
import { ARTIFACT_DOWNLOAD_TIMEOUT_MS } from "../artifacts/artifact-cache.ts";

/** The newest version of a file, with the number of its versions. */
export type ListedArtifact = ProcedureOutput<"artifacts/listSpace">["items"][number];

export const listSpaceArtifacts = (page: ProcedureInput<"artifacts/listSpace">) =>
  rpc("artifacts/listSpace", page);

/** Newest first. The id of any version names the family. */
export const listArtifactVersions = (familyId: string) =>
  rpc("artifacts/listVersions", { familyId });

export const getArtifactById = (artifactId: string, signal: AbortSignal) =>
  rpc("artifacts/getById", { artifactId }, { signal, timeoutMs: ARTIFACT_DOWNLOAD_TIMEOUT_MS });

/** Removes all of its versions. */
export const removeArtifact = (artifactId: string) => rpc("artifacts/remove", { artifactId });

export const confirmArtifactRemoval = (name: string, count: number): Promise<boolean> =>
  confirmDestructive({
    title: t('Delete "{name}"?', { name: showHiddenCharacters(name) }),
    message:
      count > 1
        ? t("This deletes all {count} versions of this artifact. This can't be undone.", { count })
        : t("This can't be undone."),
    action: t("Delete"),
  });

export function artifactThreadTarget({ groupId, botId }: Artifact): ThreadTarget | null {
  if (groupId) return { groupId };
  return botId ? { botId } : null;
}

const badges = new Map([
  ["text/html", "HTML"],
  ["text/markdown", "MD"],
  ["application/pdf", "PDF"],
]);

export const mimeBadgeLabel = (mimeType: string): string =>
  badges.get(mimeType) ??
  mimeType
    .slice(mimeType.indexOf("/") + 1)
    .toUpperCase()
    .slice(0, 6);

export function matchesArtifactQuery(
  { name, description }: Pick<Artifact, "name" | "description">,
  query: string,
): boolean {
  const wanted = query.trim().toLowerCase();
  return [name, description].some((text) => text?.toLowerCase().includes(wanted));
}
