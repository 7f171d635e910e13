import { randomBytes } from "node:crypto";
import { readFileSync } from "node:fs";
import { gzipSync } from "node:zlib";
import { describe, expect, onTestFinished, test, vi } from "vitest";
import { plainTar, type TarMember, tarOf, zipOf } from "#tests/archives.ts";
import { seededRandom } from "#tests/seeded-random.ts";
import {
  AGENT_IMPORT_ARCHIVE_LIMITS,
  AgentImportArchiveError,
  type ArchiveLimits,
} from "./limits.ts";
import { openAgentImportArchive } from "./open-archive.ts";

const MIB = 1024 * 1024;

/** Every text by its path, or the reason of the refusal. Any other error fails the test. */
function unpack(bytes: Uint8Array, limits?: Partial<ArchiveLimits>) {
  try {
    const archive = openAgentImportArchive(bytes, { ...AGENT_IMPORT_ARCHIVE_LIMITS, ...limits });
    const wanted = archive.paths.filter((path) => !path.endsWith(".sh"));
    return Object.fromEntries(wanted.map((path) => [path, archive.read(path)]));
  } catch (error) {
    if (error instanceof AgentImportArchiveError) return error.reason;
    throw error;
  }
}

const named = (...names: string[]) => names.map((name) => ({ name, data: "text" }));
const pathsOf = (members: TarMember[]) => openAgentImportArchive(tarOf(members)).paths;

describe.each([
  "gnu.tar.gz",
  "pax.tar.gz",
  "ustar.tar.gz",
  "incremental.tar.gz",
  "info.zip",
  "streamed.zip",
  "python.zip",
])("%s, made by a real tool,", (name) => {
  const bytes = readFileSync(`${import.meta.dirname}/fixtures/${name}`);

  test("gives its files with their long and foreign names, and no link", () => {
    const skill = `.openclaw/skills/${"long-".repeat(12)}name/${"長い".repeat(8)}`;
    expect(unpack(bytes)).toEqual({
      ".openclaw/openclaw.json": expect.stringContaining("agents"),
      ".openclaw/.env": "OPENAI_API_KEY=hidden\n",
      ".openclaw/SOUL.md": "Be kind. ".repeat(100),
      ".openclaw/memory/Küche.md": "Grüße\n",
      [`${skill}/SKILL.md`]: expect.stringContaining("name: Ship"),
    });
    expect(openAgentImportArchive(bytes).size(`${skill}/scripts/ship.sh`)).toBe(5);
  });

  test("is unreadable when it is cut at any byte", () => {
    const outcomes = Array.from(bytes, (_, length) => unpack(bytes.subarray(0, length)));
    expect(new Set(outcomes)).toEqual(new Set(["unreadable"]));
  });

  test("never gives a wrong text when it is damaged", () => {
    const random = seededRandom(7);
    const intact = new Set([...Object.values(unpack(bytes)), ""]);
    const texts = Array.from({ length: 1000 }, () => {
      const damaged = Uint8Array.from(bytes);
      for (let hits = random(4); hits >= 0; hits--) damaged[random(bytes.length)] = random(256);
      const outcome = unpack(damaged);
      return typeof outcome === "string" ? [] : Object.values(outcome);
    });
    expect(texts.flat().filter((text) => !intact.has(text))).toEqual([]);
  });
});

describe.each([
  ["tar", tarOf],
  ["zip", zipOf],
])("in a %s", (_, pack) => {
  test.each(["../SOUL.md", "a/../../b", "/etc/passwd", "C:SOUL.md", "a\\b", "../folder/"])(
    "the path %s makes everything unreadable",
    (name) => {
      expect(unpack(pack(named("a/SKILL.md", name)))).toBe("unreadable");
    },
  );

  test("paths are tidied, and no two files can share one", () => {
    expect(unpack(pack(named("a/./b//SKILL.md")))).toEqual({ "a/b/SKILL.md": "text" });
    expect(unpack(pack(named("a/SOUL.md", "a//SOUL.md")))).toBe("unreadable");
    expect(unpack(pack(named("a/SOUL.md", "notes.txt", "./notes.txt")))).toBe("unreadable");
  });

  test.each(["archiveBytes", "entries", "fileBytes", "readBytes"] as const)(
    "the limit %s holds to the unit",
    (limit) => {
      const bytes = pack(named("a/SKILL.md", "b/SKILL.md"));
      const exact = { archiveBytes: bytes.length, entries: 2, fileBytes: 4, readBytes: 8 };
      expect(unpack(bytes, exact)).toEqual({ "a/SKILL.md": "text", "b/SKILL.md": "text" });
      expect(unpack(bytes, { ...exact, [limit]: exact[limit] - 1 })).toBe("too_large");
    },
  );

  test("a text counts once, however often it is read", () => {
    const limits = { ...AGENT_IMPORT_ARCHIVE_LIMITS, readBytes: 4 };
    const { read } = openAgentImportArchive(pack(named("a/SKILL.md")), limits);
    expect([read("a/SKILL.md"), read("a/SKILL.md")]).toEqual(["text", "text"]);
    expect(() => read("missing")).toThrow("The backup is too large.");
  });

  test("inflating is given up when all members together take too long", () => {
    const folders = ["a", "b", "c", "d", "e"];
    const bytes = pack(
      folders.map((name) => ({ name: `${name}/SKILL.md`, data: randomBytes(15_000) })),
    );
    let now = 0;
    const clock = vi.spyOn(performance, "now").mockImplementation(() => (now += 10_000));
    onTestFinished(() => clock.mockRestore());
    expect(unpack(bytes)).toBe("too_large");
  });

  test("a member that inflates too well is refused", () => {
    const bomb = pack([{ name: "a/SKILL.md", data: Buffer.alloc(2 * MIB) }]);
    expect(unpack(bomb, { fileBytes: 4 * MIB, ratio: 100 })).toBe("too_large");
  });
});

/** A zip of one member, with a field of its directory record or its end record overwritten. */
function patchedZip(record: "local" | "directory" | "end", offset: number, ...bytes: number[]) {
  const zip = zipOf([{ name: "a.md", data: "text ".repeat(2000) }]);
  const start = { local: 0, directory: zip.indexOf("PK\x01\x02"), end: zip.length - 22 }[record];
  zip.set(bytes, start + offset);
  return zip;
}

test.each([
  ["a size that is too small", patchedZip("directory", 24, 1, 0), "unreadable"],
  ["a size that is too large", patchedZip("directory", 24, 0, 0, 1), "unreadable"],
  ["data that runs into the directory", patchedZip("directory", 20, 0, 4), "unreadable"],
  ["another name in the local header", patchedZip("local", 30, 0x62), "unreadable"],
  ["the marks of ZIP64", patchedZip("end", 10, 0xff, 0xff), "unreadable"],
  ["fewer records than its directory holds", patchedZip("end", 10, 0), "unreadable"],
  ["an encrypted member", patchedZip("directory", 8, 1), {}],
  ["an unknown method", patchedZip("directory", 10, 12), {}],
  ["a nested archive", zipOf(named("old.TGZ")), {}],
  ["the longest comment", Buffer.concat([zipOf(named("a")), Buffer.alloc(65_535)]), { a: "text" }],
  ["a longer one", Buffer.concat([zipOf(named("a")), Buffer.alloc(65_536)]), "unreadable"],
])("a zip with %s", (_, bytes, outcome) => {
  expect(unpack(bytes)).toEqual(outcome);
});

test("names in an old code page, which all look alike, don't block a zip", () => {
  const zip = zipOf(named("SOUL.md", "notes/1.txt", "notes/2.txt")).toString("latin1");
  const cyrillic = zip.replaceAll("/1.", "/\x84.").replaceAll("/2.", "/\x85.");
  expect(unpack(Buffer.from(cyrillic, "latin1"))).toEqual({
    ".hermes/SOUL.md": "text",
    ".hermes/notes/\uFFFD.txt": "text",
  });
});

const skill = { name: "a/SKILL.md", data: "text" };
const base256 = (...digits: number[]) =>
  Buffer.concat([Buffer.from([0x80]), Buffer.alloc(11 - digits.length), Buffer.from(digits)]);

test.each<[string, TarMember[], unknown]>([
  ["no header", [], "unreadable"],
  ["a size in base 256", [{ ...skill, size: base256(4) }], { "a/SKILL.md": "text" }],
  ["a size beyond all numbers", [{ ...skill, size: base256(1, 0, 0, 0, 0, 0, 0, 0) }], "too_large"],
  ["a size beyond its end", [{ ...skill, size: "77777777777" }], "unreadable"],
  ["a size that is no number", [{ ...skill, size: "-4" }], "unreadable"],
  ["a link that leads outside", [{ name: "../../x", type: "2" }, skill], { "a/SKILL.md": "text" }],
  [
    "a pax path that leads outside",
    [{ name: "x", type: "x", data: "13 path=../a\n" }, skill],
    "unreadable",
  ],
  [
    "a pax record without its end",
    [{ name: "x", type: "x", data: "9 path=ab" }, skill],
    "unreadable",
  ],
  [
    "a pax record of no length",
    [{ name: "x", type: "x", data: "0 path=a\n" }, skill],
    "unreadable",
  ],
  [
    "a name that no disk could hold",
    [{ name: "x", type: "L", data: "a".repeat(5000) }, skill],
    "too_large",
  ],
  ["a dependency's skill, which is not kept", named("node_modules/a/SKILL.md"), "too_large"],
])("a tar with %s", (_, members, outcome) => {
  expect(unpack(tarOf(members))).toEqual(outcome);
});

test("a tar needs its end block, and may come in several gzip members", () => {
  const tar = plainTar([skill]);
  expect(unpack(gzipSync(tar.subarray(0, -512)))).toBe("unreadable");
  const parts = [gzipSync(tar.subarray(0, 100)), gzipSync(tar.subarray(100))];
  expect(unpack(Buffer.concat(parts))).toEqual({ "a/SKILL.md": "text" });
  expect(unpack(Buffer.concat(parts), { entries: 1 })).toBe("too_large");
  expect(unpack(gzipSync(tar), { retainedBytes: 3 })).toBe("too_large");
});

test("a damaged tar inside a sound gzip stream ends in a result or a refusal", () => {
  const random = seededRandom(3);
  const tar = plainTar([{ name: "x", type: "x", data: "19 path=b/SKILL.md\n" }, skill]);
  const outcomes = Array.from({ length: 2000 }, () => {
    const damaged = Uint8Array.from(tar).with(random(4) * 512 + random(160), random(256));
    return typeof unpack(gzipSync(damaged));
  });
  expect(new Set(outcomes)).toEqual(new Set(["object", "string"]));
});

test("a bomb is stopped while it inflates, long before the damage at its end", () => {
  const zeros = gzipSync(Buffer.alloc(16 * MIB));
  const sixteenGigabytes = Array.from({ length: 1024 }, () => zeros);
  const bomb = Buffer.concat([tarOf([skill]), ...sixteenGigabytes, Buffer.from("damage")]);
  expect(unpack(bomb, { inflatedBytes: 32 * MIB })).toBe("too_large");
});

test("a gzip header that never ends is given up at once", () => {
  const endless = Buffer.alloc(128 * MIB, "a");
  endless.set([0x1f, 0x8b, 8, 8]);
  expect(unpack(endless)).toBe("unreadable");
});

test.each([
  [
    ["openclaw.json", "SOUL.md"],
    [".openclaw/openclaw.json", ".openclaw/SOUL.md"],
  ],
  [
    ["x/y/openclaw.json", "x/openclaw.json", "xy/SOUL.md", "xy/SOUL.md"],
    [".openclaw/y/openclaw.json", ".openclaw/openclaw.json"],
  ],
  [
    ["config.yaml", "a/b"],
    [".hermes/config.yaml", ".hermes/a/b"],
  ],
  [["x/config.yaml"], ["x/config.yaml"]],
  [["SOUL.md"], [".hermes/SOUL.md"]],
  [
    ["SOUL.md", "MEMORY.md", "memory/a.md"],
    ["SOUL.md", "MEMORY.md", "memory/a.md"],
  ],
])("the members %j are listed as %j", (names, paths) => {
  expect(pathsOf(named(...names))).toEqual(paths);
});

test("a backup's manifest says where home and workspace lie, and has to be true", () => {
  const files = named("b/home/openclaw.json", "b/ws/SOUL.md");
  const assets = [
    { kind: "state", archivePath: "home/" },
    { kind: "workspace", archivePath: "b/ws" },
    {},
  ];
  const backup = (fields: object) => [
    { name: "b/manifest.json", data: JSON.stringify({ schemaVersion: 1, assets, ...fields }) },
    ...files,
  ];
  expect(pathsOf(backup({ archiveRoot: "b" }))).toEqual([
    ".openclaw/openclaw.json",
    ".openclaw/workspace/SOUL.md",
  ]);
  expect(pathsOf(backup({ assets: [...assets, null] }))).toEqual([".openclaw/openclaw.json"]);
  for (const lie of [
    { archiveRoot: "c" },
    { assets: [...assets, { archivePath: "w" }] },
    { assets: [{ kind: "state", archivePath: "../home" }] },
  ]) {
    expect(unpack(tarOf(backup(lie)))).toBe("unreadable");
  }
});
