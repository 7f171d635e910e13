import { globSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";

/**
 * The subfolders of a folder are its rooms. Rooms that import each other in a circle can only be
 * understood together, so `npm run lint` allows none. `npm run -s rooms client` lists what the rooms
 * of client/ import from each other, and which of these imports hold a circle.
 */

/** A file and what it imports, as paths from the root. */
export type Import = [file: string, target: string];

/** What one room imports from another. */
type Road = { folder: string; from: string; to: string; imports: Import[] };

function importsOf(file: string) {
  const names = readFileSync(file, "utf8").matchAll(/\b(?:from|import)\s*\(?\s*"([#.][^"]+)"/g);
  const targets = [...names].map(([, name = ""]) =>
    name.startsWith("#") ? name.slice(1) : join(dirname(file), name),
  );
  return [...new Set(targets)].map((target): Import => [file, target]);
}

function roadsBetweenRooms(imports: Import[]) {
  const roads = new Map<string, Road>();
  for (const [file, target] of imports) {
    const here = file.split("/");
    const there = target.split("/");
    const depth = here.findIndex((name, index) => name !== there[index]);
    const from = here[depth];
    const to = there[depth];
    const besideRooms = depth >= Math.min(here.length, there.length) - 1;
    if (from === undefined || to === undefined || besideRooms) continue;
    const folder = here.slice(0, depth).join("/");
    const road = roads.get(`${folder} ${from} ${to}`) ?? { folder, from, to, imports: [] };
    road.imports.push([file, target]);
    roads.set(`${folder} ${from} ${to}`, road);
  }
  return [...roads.values()];
}

function closesCircle(road: Road, roads: Road[]) {
  const reached = new Set([road.to]);
  for (const room of reached) {
    for (const next of roads) if (next.from === room) reached.add(next.to);
  }
  return reached.has(road.from);
}

/** The imports that lead from a room back to one that needs it. The broader road counts as the right one. */
export function importsHoldingCircles(imports: Import[], folder: string) {
  const roads = roadsBetweenRooms(imports).filter((road) => road.folder === folder);
  const kept: Road[] = [];
  const holding: Import[] = [];
  for (const road of roads.toSorted((a, b) => b.imports.length - a.imports.length)) {
    if (closesCircle(road, kept)) holding.push(...road.imports);
    else kept.push(road);
  }
  return holding;
}

function asLines(imports: Import[]) {
  return imports.map(([file, target]) => `  ${file} -> ${target}`).join("\n");
}

const isForBrowsers = (file: string) => file.includes(".web.");

/** In platform/ a plain name is the phone's. These have one although browsers alone use them. */
export function browsersOwn(imports: Import[]): string[] {
  const others = imports.filter(([file]) => !isForBrowsers(file)).map(([, target]) => target);
  const inPlatform = imports.map(([, target]) => target).filter((to) => to.startsWith("platform/"));
  return [...new Set(inPlatform).difference(new Set(others))].filter((to) => !isForBrowsers(to));
}

function complaint(imports: Import[], folder: string) {
  const holding = importsHoldingCircles(imports, folder);
  if (holding.length === 0) return undefined;
  return `The rooms of ${folder}/ import each other in a circle. Move what these files want into a room that needs neither side, or let their callers hand it in:\n${asLines(holding)}`;
}

if (import.meta.main) {
  const files = globSync(["index.ts", "*/**/*.{ts,tsx}"], {
    exclude: ["node_modules", "dist", "android", "data", "**/*.{test,spec,fixture}.*"],
  });
  const imports = files.flatMap(importsOf);
  const roads = roadsBetweenRooms(imports);

  const asked = process.argv[2]?.replace(/\/$/, "");
  if (asked === undefined) {
    const folders = new Set(roads.map((road) => road.folder));
    const complaints = [...folders].flatMap((folder) => complaint(imports, folder) ?? []);
    for (const file of browsersOwn(imports)) {
      complaints.push(
        `Only browsers use ${file}. Call it ${file.replace(/\.(?=tsx?$)/, ".web.")}.`,
      );
    }
    for (const each of complaints) console.error(each);
    process.exitCode = complaints.length > 0 ? 1 : 0;
  } else {
    for (const { folder, from, to, imports: list } of roads) {
      if (folder === asked) console.log(`${from} -> ${to}\n${asLines(list)}`);
    }
    const holding = importsHoldingCircles(imports, asked);
    console.log(holding.length > 0 ? `A circle is held by\n${asLines(holding)}` : "No circle.");
  }
}
