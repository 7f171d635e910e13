import { z } from "zod";
import { parseJsonObject } from "../../../text/json-object.ts";
import { safeArchivePath } from "./archive-path.ts";
import { decodeText } from "./bytes.ts";
import { unreadable } from "./limits.ts";

export interface Member {
  path: string;
  size: number;
  data?: Uint8Array;
}

/** Where a member is listed, or nothing for one that lies outside the agent's home. */
type Layout = (path: string) => string | undefined;

const AssetsSchema = z.array(
  z.object({ kind: z.unknown().optional(), archivePath: z.string().nullish() }),
);

/** A binary search, since a manifest may name as many folders as the archive has members. */
function holdsMember(folder: string, sortedPaths: readonly string[]): boolean {
  let [low, high] = [0, sortedPaths.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if ((sortedPaths[middle] ?? "") < folder) low = middle + 1;
    else high = middle;
  }
  return sortedPaths[low]?.startsWith(folder) ?? false;
}

function assetFolder(archivePath: string, root: string): string | undefined {
  const path = safeArchivePath(archivePath.replace(/(?<!\/)\/+$/, ""));
  if (path === undefined) return undefined;
  return path.startsWith(`${root}/`) ? `${path}/` : `${root}/${path}/`;
}

/** The folders that a backup's manifest names, each with its final "/". */
function openClawRoots({ path, data }: Member, paths: readonly string[]) {
  const manifest = data && parseJsonObject(decodeText(data));
  if (manifest?.["schemaVersion"] !== 1 || !Array.isArray(manifest["assets"])) return undefined;
  const root = path.slice(0, path.indexOf("/"));
  if ((manifest["archiveRoot"] ?? root) !== root) throw unreadable();
  const assets = (AssetsSchema.safeParse(manifest["assets"]).data ?? []).flatMap(
    ({ kind, archivePath }) => (archivePath ? [{ kind, archivePath }] : []),
  );
  const state = assets.find(({ kind }) => kind === "state");
  const home = state && assetFolder(state.archivePath, root);
  if (home === undefined) return undefined;

  const sortedPaths = paths.toSorted();
  let workspace: string | undefined;
  for (const { kind, archivePath } of assets) {
    const folder = assetFolder(archivePath, root);
    if (folder === undefined || !holdsMember(folder, sortedPaths)) throw unreadable();
    if (kind === "workspace" && !folder.startsWith(home)) workspace ??= folder;
  }
  return { home, workspace };
}

function moved(path: string, from: string | undefined, to: string): string | undefined {
  return from !== undefined && path.startsWith(from) ? to + path.slice(from.length) : undefined;
}

/** Moves an OpenClaw home under ".openclaw/", and a Hermes home at the root under ".hermes/". */
export function archiveLayout(members: readonly Member[]): Layout {
  const paths = members.map(({ path }) => path);
  const manifest = members.find(({ path }) => /^[^/]+\/manifest\.json$/.test(path));
  const roots = manifest && openClawRoots(manifest, paths);
  if (roots) {
    return (path) =>
      moved(path, roots.home, ".openclaw/") ?? moved(path, roots.workspace, ".openclaw/workspace/");
  }
  const [settings] = paths
    .filter((path) => path === "openclaw.json" || path.endsWith("/openclaw.json"))
    .toSorted((a, b) => a.length - b.length);
  if (settings !== undefined) {
    const home = settings.slice(0, -"openclaw.json".length);
    return (path) => moved(path, home, ".openclaw/");
  }
  const hasAny = (name: RegExp) => paths.some((path) => name.test(path));
  // Both have a SOUL.md, and a workspace that was packed by itself would lose its memory as Hermes.
  const isWorkspace = hasAny(/^(?:(?:IDENTITY|MEMORY|USER)\.md$|memory\/)/);
  const isHermes =
    hasAny(/^(?:config\.yaml$|memories\/)/) || (hasAny(/^SOUL\.md$/) && !isWorkspace);
  return (path) => (isHermes ? `.hermes/${path}` : path);
}
