/*
 * Checks what leaves a home folder when its files are prepared for import, with and without
 * secrets. One shared home, whose values are marked "KEY" or "NEVER", runs through the first three
 * tests, so a leak shows up as a marker in the output. The remaining tests cover single rules on
 * small inputs: unusable configs, silent YAML warnings, tool servers and the syntax of ".env".
 */
import { expect, test, vi } from "vitest";
import { parse } from "yaml";
import { parseDotEnv } from "./dot-env.ts";
import { mcpServerImportable } from "./mcp-servers.ts";
import {
  hasAgentImportSecrets,
  prepareAgentImportFiles,
  stripAgentImportSecrets,
} from "./prepare-files.ts";

/** "KEY" may leave with the secrets, "NEVER" may not leave at all. */
const home = new Map(
  Object.entries({
    ".env": `export OPENAI_API_KEY='KEY 1' # NEVER
OPENAI_BASE_URL=https://a.example
GROQ_BASE_URL=NEVER
MINE="KEY2"
OTHER=KEY3
SLACK_TOKEN=NEVER`,
    "auth.json": JSON.stringify({
      providers: { token: "NEVER" },
      credential_pool: {
        Grok: [
          { auth_type: "api_key", source: "manual", access_token: "KEY4", refresh: "NEVER" },
          { auth_type: "oauth", source: "manual", access_token: "NEVER" },
        ],
        zhipu: [{ auth_type: "api_key", source: "manual", access_token: "NEVER" }],
      },
    }),
    "openclaw.json": `{
      // Relaxed JSON.
      gateway: { token: "NEVER" },
      agents: {
        defaults: { model: { primary: "gpt", key: "NEVER" } },
        list: [{ id: "main", workspace: "C:\\\\NEVER\\\\workspace-ada\\\\" }],
      },
      mcp: { servers: {
        docs: { url: "https://a.example/mcp", headers: { Auth: "NEVER" }, oauth: { id: "NEVER" } },
        leaky: { url: "https://a.example/?key=NEVER" },
      } },
      models: { providers: {
        openai: { apiKey: { source: "env", id: "OTHER", note: "NEVER" } },
        own: { apiKey: "NEVER" },
      } },
      env: { GROQ_API_KEY: "NEVER", DB: "NEVER", vars: { GROQ_API_KEY: "KEY5" } },
    }`,
    "config.yaml": `model: { default: big, provider: " CLAUDE ", api_key: "\${MINE}", extra: NEVER }
providers: { kimi: { api_key: KEY6 }, zhipu: { api_key: NEVER } }
custom_providers: [{ name: groq, api_key: KEY7 }, { name: own, api_key: NEVER }]
mcp_servers:
  files: { command: npx, args: [-y, "@a/b@1.2"], env: { T: NEVER }, cwd: /NEVER, tools: { include: [a, 1] } }`,
    "SOUL.md": "Be kind",
  }),
);

test("without secrets only models, agents and harmless tool servers leave a home", () => {
  const files = prepareAgentImportFiles(home);
  // ".env" and "auth.json" are left out entirely, while "SOUL.md", which is no config, stays.
  expect([...files.keys()]).toEqual(["openclaw.json", "config.yaml", "SOUL.md"]);
  // "docs" shows that header names survive with blank values and that `oauth` shrinks to a flag.
  // "leaky" is skipped for the query in its address.
  expect(JSON.parse(files.get("openclaw.json") ?? "")).toEqual({
    agents: {
      defaults: { model: { primary: "gpt" } },
      entries: {},
      list: [{ id: "main", workspace: "workspace-ada" }],
    },
    mcp: {
      servers: {
        docs: { url: "https://a.example/mcp", auth: true, headers: { Auth: "" }, env: {} },
        leaky: { skipped: true },
      },
    },
  });
  // The provider keeps its spaces and capitals, as the projection copies the text as it stands.
  // The number in `include` is dropped.
  expect(parse(files.get("config.yaml") ?? "")).toEqual({
    model: { default: "big", provider: " CLAUDE " },
    mcp_servers: {
      files: {
        command: "npx",
        args: ["-y", "@a/b@1.2"],
        tools: { include: ["a"], exclude: [] },
        cwd: true,
        headers: {},
        env: { T: "" },
      },
    },
  });
});

test("with secrets the keys of supported providers leave too, and nothing else", () => {
  const files = prepareAgentImportFiles(home, { includeSecrets: true });
  const all = [...files.values()].join("");
  expect(all).not.toContain("NEVER");
  // The order is part of the check: keys from the two configs come first, then those from ".env",
  // then "auth.json". KEY2 and KEY3 belong to MINE and OTHER, names that the configs refer to:
  // `${MINE}` in "config.yaml", and an `id` of "OTHER" in "openclaw.json".
  expect(all.match(/KEY ?\d/g)?.join()).toBe("KEY5,KEY6,KEY7,KEY 1,KEY2,KEY3,KEY4");
  // `export` and the trailing comment are gone, but the quotes stay as they were written.
  expect(files.get(".env")).toBe(
    `OPENAI_API_KEY='KEY 1'\nOPENAI_BASE_URL=https://a.example\nMINE="KEY2"\nOTHER=KEY3\n`,
  );
});

test("a file is known to hold secrets until they are stripped", () => {
  const holding = (change: (path: string, text: string) => string) =>
    [...home].filter(([path, text]) => hasAgentImportSecrets(path, change(path, text)));
  // The first four entries of `home` are the ones with secrets, so this relies on the order in
  // which the map is built.
  expect(holding((_, text) => text)).toEqual([...home].slice(0, 4));
  expect(holding(stripAgentImportSecrets)).toEqual([]);
});

// Besides broken syntax, the rows cover a list in place of a record, forbidden key names,
// duplicate keys and two documents in one file. The 33 nested lists put the innermost at depth 33,
// one past the limit of 32, and the last row uses 30 aliases where 20 are allowed.
test.each([
  ["openclaw.json", "{ broken"],
  ["openclaw.json", "[]"],
  ["openclaw.json", '{ a: { "__proto__": {} } }'],
  ["openclaw.json", `{ a: ${"[".repeat(33)}${"]".repeat(33)} }`],
  ["config.yaml", "model: { provider: a"],
  ["config.yaml", "a: 1\na: 2"],
  ["config.yaml", "a: 1\n---\nb: 2"],
  ["config.yaml", "__proto__: { a: 1 }"],
  ["config.yaml", "a: &a [*a, *a]"],
  ["config.yaml", `a: &a [1]\nb: [${"*a, ".repeat(30)}]`],
])("%s with %j counts as empty", (path, text) => {
  expect(stripAgentImportSecrets(path, text)).toBe("");
});

test("what YAML warns of is not printed", () => {
  const warn = vi.spyOn(process, "emitWarning");
  // Finding "model" in the result proves that the text was parsed and projected, and not just
  // counted as empty, which would make the next check pass for nothing.
  expect(stripAgentImportSecrets("config.yaml", "a: !vault secret\n[b]: 1")).toContain("model");
  expect(warn).not.toHaveBeenCalled();
  warn.mockRestore();
});

// "~/notes/" and "../a.db" pass as paths and "pkg@^1" as a package. "--port=1" fails because an
// option may not contain "=", and "/bin/sh" because a command may not contain a slash. In the last
// row the header's value is empty, but its name holds the token.
test.each([
  [{ command: "uvx", args: ["--verbose", "~/notes/", "../a.db", "pkg@^1"] }, true],
  [{ command: "uvx", args: ["--api-key", "abc"] }, false],
  [{ command: "uvx", args: ["--port=1"] }, false],
  [{ command: "uvx", args: ["a b"] }, false],
  [{ command: "/bin/sh" }, false],
  [{ command: "uvx", env: null }, false],
  [{ url: "http://localhost:1/mcp" }, true],
  [{ url: "https://me@a.example" }, false],
  [{ url: "file:///mcp" }, false],
  [{ url: "https://a.example", headers: { "Bearer abc": "" } }, false],
])("the tool server %j can be imported: %s", (server, importable) => {
  expect(mcpServerImportable(server)).toBe(importable);
});

// The lines are joined with "\r\n" though the reader splits on "\n" alone, so the leftover
// carriage returns must be trimmed from the values. E is set twice to show that the later line
// wins, with its unclosed quote kept. The escaped quote in C doesn't end the value and stays
// escaped.
test(".env is read with its quotes and comments", () => {
  const lines = [
    "A = a#b # c",
    "# B=1",
    String.raw`C="a\"b" # c`,
    "D='it's'",
    "no",
    "E=1",
    "E='2",
    "F= # your key",
  ];
  expect(parseDotEnv(lines.join("\r\n"))).toEqual({
    A: "a#b",
    C: String.raw`a\"b`,
    D: "it's",
    E: "'2",
    F: "",
  });
});
