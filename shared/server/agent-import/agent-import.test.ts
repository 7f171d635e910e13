import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { AgentImportPreviewInput } from "#contract/work/import-inputs.ts";
import { AgentImportPlanSchema } from "#contract/work/import-plan.ts";
import { freeName } from "./free-name.ts";
import {
  AGENT_IMPORT_NOT_FOUND,
  agentImportFolder,
  agentImportSkillFiles,
  agentImportUpload,
  chooseAgentImportFiles,
  combineImportedInstructions,
  isAgentHome,
  looksLikeCredential,
  openAgentImportArchive,
  parseAgentImport,
  resolveAgentImportNames,
} from "./index.ts";

const filesOf = (texts: Record<string, string>) =>
  Object.entries(texts).map(([path, content]) => ({ path, content }));
const skill = (name: string) => `---\nname: ${name}\ndescription: d\n---\n`;

test.each([false, true])(
  "a backup becomes a plan (secrets included: %s)",
  async (includeSecrets) => {
    const backup = readFileSync(`${import.meta.dirname}/archive/fixtures/pax.tar.gz`);
    const { paths, read, size } = openAgentImportArchive(backup);
    const { entries, hasSecretFiles } = await chooseAgentImportFiles(paths, read, {
      size,
      includeSecrets,
    });
    const { files, skillFiles } = AgentImportPreviewInput.parse({
      files: agentImportUpload(entries, { includeSecrets }),
      skillFiles: agentImportSkillFiles(paths, agentImportFolder(paths).files),
    });
    expect(hasSecretFiles).toBe(true);
    expect(
      files.filter(({ content }) => content.includes("hidden")).map(({ path }) => path),
    ).toEqual(includeSecrets ? [".openclaw/.env"] : []);
    const plan = parseAgentImport(files, skillFiles);
    expect(AgentImportPlanSchema.parse(plan)).toEqual(plan);
    expect(plan).toMatchObject({
      source: "openclaw",
      instructions: [{ title: "SOUL.md" }],
      memory: [{ path: "memory/Küche.md", content: "Grüße\n" }],
      skills: [{ name: "Ship", warnings: ["bundled_files", "runs_code"] }],
    });
  },
);

test.each([
  [[], "", []],
  [
    ["x/SOUL.md", "x/logs/a.md", "x/cron/jobs.json", "x/workspace/USER.md"],
    "x",
    ["x/SOUL.md", "x/cron/jobs.json"],
  ],
  [["skills/a/SKILL.md"], "", ["skills/a/SKILL.md"]],
  [["skills/a/SKILL.md", "skills/a/node_modules/b/SKILL.md"], "", ["skills/a/SKILL.md"]],
  [
    [".DS_Store", ".hermes/memory/a.md", "__MACOSX/._.hermes", ".hermes/memory/._a.md"],
    ".hermes",
    [".hermes/memory/a.md"],
  ],
  [
    [
      ".env",
      "skills/a/SKILL.md",
      "skills/b/SKILL.md",
      "workspace-x/SOUL.md",
      "workspace/skills/a/SKILL.md",
    ],
    "workspace",
    ["workspace/skills/a/SKILL.md", ".env", "skills/b/SKILL.md"],
  ],
  [["workspace-x/SOUL.md", "workspace-y/notes.md"], "workspace-x", ["workspace-x/SOUL.md"]],
  [["h/workspace-x/SOUL.md", "h/workspace-y/SOUL.md", "h/.env"], "h", []],
])("among %j the home is %j", (paths, root, chosen) => {
  const choice = agentImportFolder(paths);
  expect([choice.root, [...choice.files.keys()]]).toEqual([root, chosen]);
});

test("built-in skills and unwanted secrets are never read", async () => {
  const paths = [
    "skills/.bundled_manifest",
    "skills/Maps/SKILL.md",
    ".env",
    "auth.json",
    "SOUL.md",
  ];
  const read = new Set<string>();
  await chooseAgentImportFiles(paths, (path) => (read.add(path), "maps"));
  expect([...read]).toEqual(["skills/.bundled_manifest", "SOUL.md"]);
});

test.each([
  [500, 32_000, 500],
  [40, 400_000, 40],
  [501, 0, 0],
  [1, 400_001, 0],
  [500, 32_001, 0],
])("of %i files of %i bytes, %i are read", async (count, bytes, taken) => {
  const paths = Array.from({ length: count }, (_, day) => `memory/${day}.md`);
  let reads = 0;
  const choice = chooseAgentImportFiles(paths, () => String(++reads), { size: () => bytes });
  const outcome = await choice.then(
    () => "read",
    (error: Error) => error.message,
  );
  expect([outcome, reads]).toEqual([taken > 0 ? "read" : "The backup is too large.", taken]);
});

test("settings inside a workspace, which the server would refuse, are not sent", async () => {
  const paths = [
    ".openclaw/workspace/SOUL.md",
    ".openclaw/workspace/.env",
    ".openclaw/workspace/config.yaml",
  ];
  const { entries } = await chooseAgentImportFiles(paths, () => "a: 1", { includeSecrets: true });
  expect(agentImportUpload(entries, { includeSecrets: true })).toEqual([
    { path: paths[0], content: "a: 1" },
  ]);
});

test("a skill lists the first 200 other files of its folder, without its dependencies", () => {
  const many = Array.from({ length: 250 }, (_, index) => `skills/a/${index}`);
  const paths = [
    "skills/a/SKILL.md",
    "skills/a/b/SKILL.md",
    "skills/ab/SKILL.md",
    "skills/a",
    "skills/a/node_modules/dep/index.js",
    ...many,
  ];
  const lists = agentImportSkillFiles(paths, agentImportFolder(paths).files);
  expect(Object.keys(lists)).toEqual(["skills/a/SKILL.md"]);
  expect(lists["skills/a/SKILL.md"]).toEqual([
    "b/SKILL.md",
    ...Array.from({ length: 199 }, (_, index) => `${index}`),
  ]);
});

test.each([
  [{ "notes.md": "# Memory" }, { source: "document", memory: [] }],
  [{ "a/b/SOUL.md": "# Memory\nx" }, { error: AGENT_IMPORT_NOT_FOUND }],
  [{ "SOUL.md": "# Memory" }, { source: "openclaw", suggestedName: "OpenClaw" }],
  [{ ".hermes/SOUL.md": "x" }, { source: "hermes" }],
  [{ "SOUL.md": "x", "config.yaml": "" }, { source: "hermes" }],
  [{ "notes.md": "Hello" }, { error: AGENT_IMPORT_NOT_FOUND }],
  [{ "TOOLS.md": "x", "IDENTITY.md": "Name: Ada" }, { error: AGENT_IMPORT_NOT_FOUND }],
  [{ "USER.md": `AKIA${"A1".repeat(8)}` }, { memory: [{ containsKey: true }] }],
])("the upload %j gives %j", (texts, plan) => {
  expect(parseAgentImport(filesOf(texts))).toMatchObject(plan);
});

test("names are made free within a plan, and again for each space", () => {
  const files = {
    "MEMORY.md": "x",
    "skills/a/SKILL.md": skill("Deploy"),
    "skills/b/SKILL.md": skill("deploy"),
  };
  const plan = AgentImportPlanSchema.parse(parseAgentImport(filesOf(files)));
  expect(plan.skills.map(({ content }) => content)).toEqual([skill("Deploy"), skill("deploy-2")]);
  const taken = resolveAgentImportNames(plan, {
    spaceMemoryPaths: ["memory.md"],
    skillNames: [" DEPLOY"],
  });
  expect(taken).toMatchObject({
    memory: [{ path: "MEMORY.md", spacePath: "MEMORY-2.md" }],
    skills: [{ name: "Deploy-2" }, { name: "deploy-3", content: skill("deploy-3") }],
  });
  expect(resolveAgentImportNames(taken, { spaceMemoryPaths: [], skillNames: [] })).toEqual(plan);
});

test("a free name keeps its extension and its length, and no half character", () => {
  expect(freeName("NOTES.MD", new Set(["notes.md", "notes-2.md"]), ".md")).toBe("NOTES-3.MD");
  const long = `a${"😀".repeat(39)}`;
  expect(freeName(long, new Set([long]), "")).toBe(`${long.slice(0, 77)}-2`);
});

test("instructions are combined by role, without headings that name their files", () => {
  const persona = {
    title: "SOUL.md",
    content: "# SOUL.md - Who\r\n\r\nKind",
    role: "persona",
  } as const;
  const working = { title: "AGENTS.md", content: "# Rules\nBrief\n", role: "working" } as const;
  expect(combineImportedInstructions([persona, { ...working, content: "# AGENTS.md" }])).toBe(
    "Kind",
  );
  expect(combineImportedInstructions([working, persona])).toBe(
    "# Persona\n\nKind\n\n# Working instructions\n\n# Rules\nBrief",
  );
});

test("a home is known by its markers", () => {
  const listings = [[".hermes/x"], ["a/SOUL.md"], ["memories/USER.md"], ["a/AGENTS.md"], []];
  expect(listings.map(isAgentHome)).toEqual([true, true, true, false, false]);
});

const random = (length: number) => "aB3dE5".repeat(10).slice(0, length);

test.each([
  [`sk-proj-${random(20)}`, true],
  [`task-${random(30)}`, false],
  [`sk-ant-api03-${"a".repeat(24)}`, false],
  [`ghp_${random(36)}`, true],
  [`AKIA${"A".repeat(17)}`, false],
  [`AIza${random(35)}`, true],
  [`AIza${random(36)}`, false],
  [["-----BEGIN", "RSA PRIVATE KEY-----"].join(" "), true],
  [`Bearer ${"x".repeat(30)} or BEARER\n${random(24)}`, true],
  ["Bearer your-access-token-goes-right-here", false],
])("%j looks like a credential: %s", (text, isCredential) => {
  expect(looksLikeCredential(text)).toBe(isCredential);
});
