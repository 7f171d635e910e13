/*
 * Pins how repository addresses and branch names are normalized or refused, first each by itself
 * and then together as a request. Many refused inputs break several rules at once, so the expected
 * message also fixes the order of the checks.
 */
import { expect, test } from "vitest";
import { OFFICIAL_REPO_URL } from "./official-source.ts";
import {
  normalizeRepoUrl,
  normalizeUpdateBranch,
  repoIdentity,
  validateUpdateRequest,
} from "./repository.ts";

// The short form keeps the case of its host, as it never passes through `URL`. That parser drops
// 443, the default of https, but keeps 22 for ssh.
test.each([
  [" git@Host.example:/a//b.git/ ", "git@Host.example:a/b.git"],
  ["https://HOST.example:443/a/b/", "https://host.example/a/b"],
  ["ssh://git@host.example:22/a/b", "ssh://git@host.example:22/a/b"],
])("%j is the repository %s", (text, url) => {
  expect(normalizeRepoUrl(text)).toEqual({ url });
  expect(repoIdentity(text)).toBe("host.example/a/b");
});

// The second text has 401 characters once trimmed, and also blanks and a leading dash, so the
// length must be checked first.
test.each([
  [" ", "A repository URL is required."],
  ["- ".repeat(201), "That repository URL is too long."],
  ["-a\0b", "A repository URL cannot contain spaces or control characters."],
  ["--upload-pack=x", "A repository URL cannot start with a dash."],
  ["git@host:a/../b", "That does not look like a git repository path."],
  ["git@host:", "That does not look like a git repository path."],
  ["https://host/a", "That does not look like a git repository path."],
  ["/srv/a/b", "Enter an https:// or ssh:// git URL."],
  ["ext::sh", "Only https:// and ssh:// git remotes are allowed."],
  ["ssh:///a/b", "That URL has no host."],
  ["https://me@host/a/b?c", "Do not put credentials in the repository URL."],
  ["ssh://me:pw@host/a/b", "Do not put credentials in the repository URL."],
  ["ssh://a$b@host/a/b", "That SSH username has unsupported characters."],
  ["https://host/a#b", "A repository URL cannot carry a query string or fragment."],
])("the repository %j is refused", (text, error) => {
  expect(normalizeRepoUrl(text)).toEqual({ error });
});

// "-a~" gets this message and not the one about dashes, as characters are checked earlier. The
// no-break space is caught by `\s`.
test.each(["a b", "-a~", "a..b", "a@{1}", "@", "a.", "/a", "a//b", "a/.b", "a.lock/b", "a\u00a0b"])(
  "git would reject the branch %j",
  (branch) => {
    expect(normalizeUpdateBranch(branch)).toEqual({
      error: "That branch name has characters git rejects.",
    });
  },
);

const fork = "https://host.example/a/b";

// A branch that isn't a text is reported before the unusable address "-", because both types are
// checked before either content.
test.each([
  [
    { repoUrl: `${OFFICIAL_REPO_URL}.git`, branch: " release/1 " },
    { request: { official: true, branch: "release/1" } },
  ],
  [{ repoUrl: fork, branch: "main" }, { request: { official: false, repoUrl: fork } }],
  [{ repoUrl: "-", branch: 1 }, { error: "A branch is required." }],
  [{ repoUrl: fork, branch: "--force" }, { error: "A branch name cannot start with a dash." }],
])("the request %j gives %j", (request, result) => {
  expect(validateUpdateRequest(request)).toMatchObject(result);
});
