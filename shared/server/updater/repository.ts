/*
 * Turns an address and a branch typed by a user into values that can be handed to git, or into a
 * message saying why not. Addresses take one path: `parseRepository` checks the raw text, picks
 * the short or the full form, and both end in `withPath`. The normalized address and the identity
 * used to recognize the official repository come from that same result. Refusals are returned and
 * not thrown, so callers test for `error` before going on.
 */
import type { ServerUpdateSource } from "#contract/account/server-updates.ts";
import { OFFICIAL_REPO_URL } from "./official-source.ts";

type Refused = { error: string };

/**
 * `url` may carry a user and a port. `host` has no port, and `path` has no slash at either end.
 */
interface Repository {
  url: string;
  host: string;
  path: string;
}

const MAX_URL_LENGTH = 400;
const MAX_BRANCH_LENGTH = 200;

const shortForm = /^([\w.-]+)@([\w.-]+):([^:]*)$/;
/**
 * Dots are allowed, so "." and ".." match too and have to be refused separately in paths.
 */
const plainName = /^[\w.-]+$/;
const spaceOrControl = /[^!-~\u0080-\uFFFF]/;

/** `start` is the address up to its path. */
function withPath(start: string, host: string, written: string): Repository | Refused {
  // Dropping empty segments evens out leading, doubled and trailing slashes: "/a//b.git/" becomes
  // "a/b.git".
  const segments = written.split("/").filter((segment) => segment !== "");
  const isClean = segments.every((name) => plainName.test(name) && name !== "." && name !== "..");
  if (segments.length < 2 || !isClean) {
    return { error: "That does not look like a git repository path." };
  }
  const path = segments.join("/");
  return { url: start + path, host, path };
}

function parseFullUrl(text: string): Repository | Refused {
  if (!URL.canParse(text)) return { error: "Enter an https:// or ssh:// git URL." };
  const { protocol, username, password, host, hostname, pathname, search, hash } = new URL(text);
  if (protocol !== "https:" && protocol !== "ssh:") {
    return { error: "Only https:// and ssh:// git remotes are allowed." };
  }
  if (!hostname) return { error: "That URL has no host." };
  // A user name is normal for ssh, as in "git@", but with https it would be a credential.
  if (password || (username && protocol === "https:")) {
    return { error: "Do not put credentials in the repository URL." };
  }
  if (username && !plainName.test(username)) {
    return { error: "That SSH username has unsupported characters." };
  }
  if (search || hash) return { error: "A repository URL cannot carry a query string or fragment." };
  // The address keeps the port, through `host`, while the identity gets the bare `hostname`.
  return withPath(`${protocol}//${username && `${username}@`}${host}/`, hostname, pathname);
}

function parseRepository(written: string): Repository | Refused {
  const text = written.trim();
  if (!text) return { error: "A repository URL is required." };
  if (text.length > MAX_URL_LENGTH) return { error: "That repository URL is too long." };
  // Has to come before `URL` sees the text, since that parser silently removes tabs and line
  // breaks.
  if (spaceOrControl.test(text)) {
    return { error: "A repository URL cannot contain spaces or control characters." };
  }
  // git would take it for an option.
  if (text.startsWith("-")) return { error: "A repository URL cannot start with a dash." };
  // Without a match the empty array leaves `user` undefined, which selects the full form.
  const [, user, host = "", path = ""] = shortForm.exec(text) ?? [];
  return user === undefined ? parseFullUrl(text) : withPath(`${user}@${host}:`, host, path);
}

export function normalizeRepoUrl(text: string): { url: string } | Refused {
  const repository = parseRepository(text);
  return "error" in repository ? repository : { url: repository.url };
}

/** The same for all addresses of one repository: https, ssh and the short form. */
export function repoIdentity(text: string): string | null {
  const repository = parseRepository(text);
  if ("error" in repository) return null;
  return `${repository.host}/${repository.path.replace(/\.git$/, "")}`.toLowerCase();
}

export function isOfficialRepoUrl(text: string): boolean {
  const identity = repoIdentity(text);
  // The check for null keeps two unreadable addresses from counting as equal.
  return identity !== null && identity === repoIdentity(OFFICIAL_REPO_URL);
}

export function normalizeUpdateBranch(text: string): { branch: string } | Refused {
  const branch = text.trim();
  const rejected = { error: "That branch name has characters git rejects." };
  if (!branch) return { error: "A branch name is required." };
  if (branch.length > MAX_BRANCH_LENGTH) return { error: "That branch name is too long." };
  // `\s` is needed as well, because `spaceOrControl` lets everything from U+0080 to U+FFFF pass,
  // the no-break space included.
  if (spaceOrControl.test(branch) || /[\s~^:?*[\\]/.test(branch)) return rejected;
  if (branch.startsWith("-")) return { error: "A branch name cannot start with a dash." };
  if (/\.\.|@\{|^@$|\.$/.test(branch)) return rejected;
  // An empty segment means a slash at the start, at the end or doubled.
  return branch.split("/").some((segment) => /^$|^\.|\.lock$/.test(segment))
    ? rejected
    : { branch };
}

/** What this accepts may stand on a command line. The plans don't check it again. */
export function validateUpdateRequest(request: {
  repoUrl?: unknown;
  branch?: unknown;
}): { request: ServerUpdateSource } | Refused {
  if (typeof request.repoUrl !== "string") return { error: "A repository URL is required." };
  if (typeof request.branch !== "string") return { error: "A branch is required." };
  const repository = normalizeRepoUrl(request.repoUrl);
  if ("error" in repository) return repository;
  const name = normalizeUpdateBranch(request.branch);
  if ("error" in name) return name;
  const { url } = repository;
  return { request: { repoUrl: url, branch: name.branch, official: isOfficialRepoUrl(url) } };
}
