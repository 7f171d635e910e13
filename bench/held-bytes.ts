import type { Page } from "@playwright/test";

/** All nodes stand in one flat list, each with the same fields. */
interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/** These grow for minutes whatever the app does: its code gets compiled, the tools take notes. */
const notOfTheApp = new Set(["code", "native"]);

/** The size of all objects and texts that the page's script can still reach. */
export async function heldBytes(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  const chunks: string[] = [];
  devTools.on("HeapProfiler.addHeapSnapshotChunk", ({ chunk }) => chunks.push(chunk));
  await devTools.send("HeapProfiler.takeHeapSnapshot");
  await devTools.detach();

  const { snapshot, nodes }: HeapSnapshot = JSON.parse(chunks.join(""));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [type, size] = [fields.indexOf("type"), fields.indexOf("self_size")];
  let sum = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!notOfTheApp.has(types[0][nodes[node + type]!]!)) sum += nodes[node + size]!;
  }
  return sum;
}
