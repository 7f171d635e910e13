import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";

/** Each module has lines of its own in the script, and a section in its map. */
interface ScriptMap {
  sections: { offset: { line: number }; map: { sources: string[] } }[];
}

const isContract = (source = "") => /\/node_modules\/zod\/|^\/contract\//.test(source);

let asked: Promise<number> | undefined;

/** In the script that every page starts with. Only a build with maps can tell. */
export const contractBytes = (): Promise<number> => (asked ??= measure());

async function measure(): Promise<number> {
  const folder = await mkdtemp(join(tmpdir(), "bench-"));
  try {
    const env = { ...process.env, CI: "1", EXPO_OFFLINE: "1", EXPO_NO_TELEMETRY: "1" };
    const build = ["expo", "export", "-p", "web", "--source-maps", "--output-dir", folder];
    await promisify(execFile)("npx", build, { cwd: join(import.meta.dirname, ".."), env });
    const page = await readFile(join(folder, "index.html"), "utf8");
    const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path = ""]) => path);
    const sizes = await Promise.all(scripts.map((path) => contractIn(join(folder, path))));
    return sizes.reduce((sum, size) => sum + size, 0);
  } finally {
    await rm(folder, { recursive: true });
  }
}

/** What the start would take longer if something on its road loaded every record, in milliseconds. */
export async function contractLoadTime(): Promise<number> {
  const code =
    "const start = performance.now(); await import('#contract/index.ts'); " +
    "console.log(performance.now() - start);";
  const args = ["--input-type=module", "--eval", code];
  const cwd = join(import.meta.dirname, "..");
  return Number((await promisify(execFile)(process.execPath, args, { cwd })).stdout);
}

async function contractIn(script: string): Promise<number> {
  const lines = (await readFile(script, "utf8")).split("\n");
  const { sections }: ScriptMap = JSON.parse(await readFile(`${script}.map`, "utf8"));
  const sizes = sections.map(({ offset, map }, index) => {
    if (!isContract(map.sources[0])) return 0;
    const end = sections[index + 1]?.offset.line;
    return Buffer.byteLength(lines.slice(offset.line, end).join("\n"));
  });
  return sizes.reduce((sum, size) => sum + size, 0);
}
