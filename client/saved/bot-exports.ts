import type { ExportManifest } from "#contract/account/export-manifest.ts";
import { type FilePath, files } from "#platform/device/files.ts";

const FOLDER = "cache/bot-exports";

/**
 * The file for the share sheet, which can't carry a whole conversation as text. Another program
 * may read it late, so it stays until the next export or the end of the session.
 */
export function writeBotExport(manifest: ExportManifest): FilePath {
  const name = manifest.bot.name.match(/[\p{L}\p{M}\p{N}]+/gu)?.join("-") ?? "bot";
  const path: FilePath = `${FOLDER}/${Array.from(name).slice(0, 40).join("")}.json`;
  clearBotExports();
  files.writeText(path, JSON.stringify(manifest, null, 2));
  return path;
}

export const clearBotExports = (): void => files.remove(FOLDER);
