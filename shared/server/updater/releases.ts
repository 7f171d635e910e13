import { isResolvedCommit, isValidImageTag } from "./images.ts";

export interface ReleaseTag {
  tag: string;
  major: number;
  minor: number;
  patch: number;
  prerelease: string | null;
}

export interface Release {
  tag: string;
  commit: string;
}

export function parseReleaseTag(tag: string): ReleaseTag | null {
  const match = /^v(\d+)\.(\d+)\.(\d+)(?:-([A-Za-z0-9.-]+))?$/.exec(tag);
  if (!match) return null;
  const [, major, minor, patch, prerelease = null] = match;
  return { tag, major: Number(major), minor: Number(minor), patch: Number(patch), prerelease };
}

/** Prereleases come before their release, and compare as plain texts. */
export function compareReleaseTags(a: ReleaseTag, b: ReleaseTag): number {
  const differences = [a.major - b.major, a.minor - b.minor, a.patch - b.patch];
  const difference = differences.find((each) => each !== 0);
  if (difference !== undefined) return difference;
  if (a.prerelease === b.prerelease) return 0;
  if (a.prerelease === null) return 1;
  return b.prerelease === null || a.prerelease < b.prerelease ? -1 : 1;
}

/** Never a prerelease. */
export function selectLatestReleaseTag(tags: readonly string[]): string | null {
  const final = tags.flatMap((tag) => parseReleaseTag(tag) ?? []).filter((tag) => !tag.prerelease);
  return final.toSorted((a, b) => compareReleaseTags(b, a))[0]?.tag ?? null;
}

export function selectLatestRelease(releases: readonly Release[]): Release | null {
  const latest = selectLatestReleaseTag(releases.map(({ tag }) => tag));
  return releases.find(({ tag }) => tag === latest) ?? null;
}

/** A tag that can't name an image is of no use to an update. */
function tagOf(reference = ""): string | undefined {
  const tag = /^refs\/tags\/(.*?)(?:\^\{\})?$/.exec(reference.trim())?.[1];
  return tag !== undefined && isValidImageTag(tag) ? tag : undefined;
}

/** Reads the output of "git ls-remote". */
export function parseLsRemoteTags(listing: string): string[] {
  return [...new Set(listing.split("\n").flatMap((line) => tagOf(line.split("\t")[1]) ?? []))];
}

export function parseLsRemoteReleases(listing: string): Release[] {
  const objects = new Map<string, string>();
  const taggedCommits = new Map<string, string>();
  for (const line of listing.split("\n")) {
    const [object = "", reference = ""] = line.trim().split(/\s+/);
    const tag = tagOf(reference);
    if (tag === undefined || !isResolvedCommit(object)) continue;
    objects.set(tag, object);
    // An annotated tag is an object of its own, and its commit stands in the line with "^{}".
    if (reference.endsWith("^{}")) taggedCommits.set(tag, object);
  }
  return [...objects].map(([tag, object]) => ({ tag, commit: taggedCommits.get(tag) ?? object }));
}
