/**
 * Holds the rules for image names and tags, and builds the tags that updates use. Names and tags
 * are checked before they are joined, and a tag made from a commit needs its full digest. Tags for
 * images built on the server share one prefix, by which they are told from those that can be
 * pulled. A recorded previous tag is checked before it is offered for a rollback.
 */
export const LOCAL_IMAGE_TAG = "local";
export const DEFAULT_IMAGE_TAG = LOCAL_IMAGE_TAG;

/** The keys of the environment file for the tag that runs, and for the one that ran before it. */
export const IMAGE_TAG_ENV = "TOVELA_IMAGE_TAG";
export const PREVIOUS_IMAGE_TAG_ENV = "TOVELA_IMAGE_TAG_PREVIOUS";

const MAX_IMAGE_NAME_LENGTH = 200;
const pathComponent = /^[a-z0-9]+(?:[._-][a-z0-9]+)*$/;
const registryHost = /^[a-z0-9]+(?:[.-][a-z0-9]+)*(?::\d{1,5})?$/;

/**
 * Unlike `isGitCommit`, it accepts neither capitals nor surrounding space.
 */
export function isResolvedCommit(text: string): boolean {
  return /^[0-9a-f]{40,64}$/.test(text);
}

export function isValidImageTag(tag: string): boolean {
  return /^\w[\w.-]{0,127}$/.test(tag);
}

export function isValidImageName(name: string): boolean {
  if (name.length > MAX_IMAGE_NAME_LENGTH) return false;
  const [first = "", ...rest] = name.split("/");
  // The first part counts as a registry host only if more parts follow and it has a dot or colon.
  // In `host:5000/web` the port is thus allowed, while a lone `web:5000` fails as a path.
  const firstRule = rest.length > 0 && /[.:]/.test(first) ? registryHost : pathComponent;
  return firstRule.test(first) && rest.every((component) => pathComponent.test(component));
}

export function imageRef(name: string, tag: string): string {
  if (!isValidImageName(name)) throw new Error(`Refusing an unusable image name: ${name}`);
  if (!isValidImageTag(tag)) throw new Error(`Refusing an unusable image tag: ${tag}`);
  return `${name}:${tag}`;
}

export function forkImageTag(commit: string): string {
  if (!isResolvedCommit(commit)) throw new Error("A fork build needs a resolved commit to tag.");
  // With 40 digits this gives 46 characters, within the tag limit of 128, and `isLocalImageTag`
  // knows it by the prefix.
  return `${LOCAL_IMAGE_TAG}-${commit}`;
}

export function commitImageTag(commit: string): string {
  if (!isResolvedCommit(commit)) throw new Error("A commit tag needs a resolved commit.");
  return `sha-${commit}`;
}

/** Such an image was built on the server, and can't be pulled. */
export function isLocalImageTag(tag: string): boolean {
  return tag === LOCAL_IMAGE_TAG || tag.startsWith(`${LOCAL_IMAGE_TAG}-`);
}

export function rollbackTarget(tags: {
  previousTag?: string | null;
  currentTag?: string | null;
}): { tag: string } | { error: string } {
  const { previousTag, currentTag } = tags;
  if (!previousTag) {
    return { error: "No previous image tag was recorded, so there is nothing to roll back to." };
  }
  if (!isValidImageTag(previousTag)) {
    return { error: "The recorded previous image tag is not a usable tag." };
  }
  if (previousTag === currentTag) {
    return { error: "The previous image tag is the one already running." };
  }
  return { tag: previousTag };
}
