import { t } from "#i18n/t.ts";
import { type FilePath, files } from "#platform/device/files.ts";
import { shareFile } from "#platform/device/share.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { cacheMobileArtifact } from "./artifact-cache.ts";
import { artifactShareFileName } from "./file-names.ts";

/**
 * Shares a copy, because the other program shows the file's name and the cache's is an id. The
 * source is the file's address, or its path.
 */
export async function shareLocalFile(source: string, mimeType: string, name: string) {
  const folder = source.slice(source.lastIndexOf("/") + 1);
  const copy: FilePath = `cache/artifact-shares/${folder}/${artifactShareFileName(name, mimeType)}`;
  files.copy(source, copy);
  if (!(await shareFile(copy, mimeType))) throw new Error(t("Saved {name} locally", { name }));
}

export async function openMobileArtifact(
  thread: ThreadTarget,
  artifactId: string,
  name: string,
  mimeType: string,
): Promise<void> {
  await shareLocalFile(await cacheMobileArtifact(thread, artifactId, mimeType), mimeType, name);
}
