/*
 * Fills the artifacts table with example files, dealt out over the given threads. Each example
 * becomes a family with one row for each version, tied together by the id of the first. Creation
 * times are counted back from the moment of the call, so the order of the list holds whenever it
 * runs.
 */
import { chime, sunset } from "./agent/media.ts";
import { expenses, packingList } from "./agent/texts.ts";
import { type ArtifactRow, newArtifact } from "./artifacts.ts";
import type { Store } from "./store.ts";
import type { Thread } from "./threads.ts";

const budget = (total: number) => `<!doctype html>
<meta name="viewport" content="width=device-width">
<body style="font: 16px/1.5 sans-serif; margin: 24px">
<h1>Lisbon budget</h1>
<p>${total} € for three days.</p>
<button onclick="this.textContent = '${total / 2} € each'">Split by two</button>`;

interface Example {
  name: string;
  mimeType: string;
  description?: string;
  /** Oldest first. */
  versions: (string | Buffer)[];
}

/** Newest first: one of each kind, and enough notes for a second page. */
const examples: Example[] = [
  {
    name: "Lisbon budget",
    mimeType: "text/html",
    description: "What the trip will cost",
    versions: [budget(480), budget(560), budget(620)],
  },
  {
    name: "Packing list",
    mimeType: "text/markdown",
    description: "For three days, with hand luggage",
    versions: ["# Packing list\n\n- Passport", packingList],
  },
  { name: "Evening at the sea.png", mimeType: "image/png", versions: [sunset()] },
  { name: "Doorbell.wav", mimeType: "audio/wav", versions: [chime()] },
  { name: "Costs.csv", mimeType: "text/csv", versions: [expenses] },
  ...Array.from({ length: 35 }, (_, index) => ({
    name: `Notes of day ${35 - index}`,
    mimeType: "text/markdown",
    versions: [`# Day ${35 - index}\n\nA quiet day.`],
  })),
];

const hour = 3_600_000;

/** The threads take turns. */
export function addExampleArtifacts(store: Store, threads: Thread[]): void {
  // Every call makes new rows through `newArtifact`, after which the fields that matter for the
  // example are set over them.
  const artifacts = store.table<ArtifactRow>("artifacts");
  for (const [index, { versions, description = null, ...file }] of examples.entries()) {
    let familyId: string | undefined;
    for (const [number, content] of versions.entries()) {
      const contentBase64 = Buffer.from(content).toString("base64");
      // At least one thread is needed: with none, the index is NaN and `newArtifact` gets
      // undefined. With three, examples 0, 3 and 6 go to the first.
      const row = newArtifact(threads[index % threads.length]!, { ...file, contentBase64 });
      // The budget, at index 0 with three versions, gets 50, 26 and 2 hours; the packing list, at
      // index 1 with two, gets 35 and 11. The newest versions thus lie nine hours apart.
      const hoursAgo = 2 + 9 * index + 24 * (versions.length - 1 - number);
      const createdAt = new Date(Date.now() - hoursAgo * hour).toISOString();
      // Only the first version sets this. The variable belongs to one example, so the next starts
      // a family of its own.
      familyId ??= row.id;
      // These fields come after `row` in order to win over its values.
      artifacts.save({ ...row, familyId, description, createdAt, version: number + 1 });
    }
  }
}
