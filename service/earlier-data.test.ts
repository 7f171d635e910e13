/*
 * Guards the reading of stored data. Rows from a JSON file are saved into a fresh database, a
 * server is started on that same file, and a series of procedures is called through it. Each must
 * answer with 200 and with something other than an empty list, so a row that silently drops out of
 * a list of its own fails the test as an error would.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { startServer } from "./server.ts";
import { openStore } from "./store.ts";
import { caller } from "./test-client.ts";

/**
 * A few rows of each kind, as an earlier version has stored them. The bot, the group and the routine
 * each lack a field that has a default. They stay as they are.
 */
const earlier: Record<string, { id: string }[]> = JSON.parse(
  readFileSync(join(import.meta.dirname, "earlier-data.json"), "utf8"),
);

test("what an earlier version has stored can be read", async ({ onTestFinished }) => {
  const folder = mkdtempSync(join(tmpdir(), "earlier-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, "data.sqlite");
  const store = openStore(file);
  // Each key of the JSON names the table that its rows go into.
  for (const [kind, rows] of Object.entries(earlier)) rows.forEach(store.table(kind).save);
  // Closed before the server opens the same file, so that the server reads what was stored and
  // shares no handle with the test.
  store.close();

  const server = await startServer({ file });
  onTestFinished(server.close);
  const { post } = caller(server.url, "session");
  const reads: [procedure: string, input?: object][] = [
    ["me"],
    ["spaces/list"],
    ["bots/list"],
    ["groups/list"],
    ["botSections/list"],
    ["threads/get", { botId: "ada" }],
    ["runs/list", { filter: "recent" }],
    ["routines/list", { botId: "ada" }],
    ["routines/history", { routineId: "routine" }],
    ["artifacts/get", { botId: "ada", artifactId: "notes" }],
    ["scratchpad/list", { botId: "ada" }],
    ["memory/list", { botId: "ada" }],
    ["approvalRules/list"],
    ["messaging/channels/list"],
    ["messaging/connections/list"],
    ["computer/status", { botId: "ada" }],
    ["models/list"],
  ];
  for (const [procedure, input = {}] of reads) {
    const reply = await post(procedure, input);
    // The procedure stands on both sides so that a failed comparison shows which one it was.
    expect([procedure, reply.status]).toEqual([procedure, 200]);
    // Only a bare empty array fails here. An object with an empty list inside it would pass.
    expect([procedure, (await reply.json()).json]).not.toEqual([procedure, []]);
  }
});
