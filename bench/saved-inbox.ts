/*
 * Times one write and one read of a saved inbox with 200 bots and 100 groups. A real server and a
 * new account supply rows of the true shape, which are then multiplied to the size wanted. Server,
 * sign-up and requests stay outside the timed part, and both server and folder are removed at the
 * end.
 */
import "#tests/local-storage.ts";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { saveApiBase } from "#client/account/server-change.ts";
import { signUp } from "#client/account/sign-in.ts";
import { rpc } from "#client/api/rpc.ts";
import { liveSavedChatsScope } from "#client/saved/saved-chats-scope.ts";
import { readSavedInbox, writeSavedInbox } from "#client/saved/saved-inbox.ts";
import { files } from "#platform/device/files.ts";
import { startServer } from "#service/server.ts";
import { diskFiles } from "#tests/disk-files.ts";
import { type Measures, timeOf } from "./measure.ts";

const BOTS = 200;
const GROUPS = 100;

/** As many of them, with names of their own. */
const repeated = <Row extends { id: string; name: string }>(rows: readonly Row[], count: number) =>
  Array.from({ length: count }, (_, index) => rows[index % rows.length]).flatMap((row, index) =>
    row ? [{ ...row, id: `${row.id}-${index}`, name: `${row.name} ${index}` }] : [],
  );

async function writeAndRead(): Promise<number> {
  const server = await startServer();
  const folder = mkdtempSync(join(tmpdir(), "bench-"));
  // The members of the shared object are replaced in place, so modules that have already imported
  // it use this folder too. It has to come before the first save below.
  Object.assign(files, diskFiles(folder));
  try {
    await saveApiBase(server.url);
    await signUp("ada@example.com", "correct horse", "Ada");
    const [scope, me, navigation] = await Promise.all([
      liveSavedChatsScope(),
      rpc("me"),
      rpc("spaces/list"),
    ]);
    if (!scope) throw new Error("Nobody is signed in");
    // The rows are gone through in turns, and the index keeps ids apart: from a and b, the third
    // copy is a-2. Without a row to start from the list stays empty, and the length check below
    // throws.
    const bots = repeated(navigation.current.bots, BOTS);
    const groups = repeated(navigation.current.groups, GROUPS);
    const large = { ...navigation, current: { ...navigation.current, bots, groups } };
    return timeOf(() => {
      writeSavedInbox(scope, large, me);
      const saved = readSavedInbox(scope);
      if (saved?.bots.length !== BOTS || saved.groups.length !== GROUPS) {
        throw new Error("The saved inbox is not whole");
      }
    });
  } finally {
    await server.close();
    rmSync(folder, { recursive: true });
  }
}

export const savedInbox: Measures = {
  "saved inbox of 300 chats, written and read, ms": writeAndRead,
};
