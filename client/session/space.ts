import { secureStore } from "#platform/device/secure-store.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { createStore } from "#shared/state/store.ts";
import { sessionBelongings } from "./belongings.ts";
import { currentApiBase } from "./server.ts";
import { currentSessionGeneration, loadSessionToken } from "./session.ts";
import { clearStoredValue, writeStoredValue } from "./stored-value.ts";

const SPACE_KEY = "velmorix.space_id";
/** Names the space to return to at the next start, when the server is still the same. */
const ROLLBACK_KEY = "velmorix.space_rollback";

/** "" for none. */
const selected = createStore("");
/** Moves whenever `selected` is set, by whatever way, also to the same space. */
let selectionGeneration = 0;
/** Moves when someone begins to select a space. */
let selectionSeq = 0;

export const selectedSpaceId = (): string | null => selected.read() || null;
export const spaceSelectionGeneration = (): number => selectionGeneration;
/** Note it before a request: when it has moved, the answer is about another space. */
export const spaceSelectionSeq = (): number => selectionSeq;

/** Another space than before is selected, by whatever way. */
export const onSpaceSelected = selected.subscribe;

/** Leaves what is stored alone. */
export function setSelectedSpace(spaceId: string): void {
  selectionGeneration += 1;
  selected.set(spaceId);
}

export const storeSelectedSpace = (spaceId: string): Promise<boolean> =>
  writeStoredValue(SPACE_KEY, spaceId);
export const clearStoredSpace = (): Promise<boolean> => clearStoredValue(SPACE_KEY);
export const clearSpaceRollback = (): Promise<boolean> => clearStoredValue(ROLLBACK_KEY);

export function saveSpaceRollback(spaceId: string): Promise<boolean> {
  return writeStoredValue(ROLLBACK_KEY, JSON.stringify({ apiBase: currentApiBase(), spaceId }));
}

/** Reads the space of the last launch, unless the person has chosen one since. Can fail. */
export async function loadSelectedSpace(apiBase: string, seq: number): Promise<void> {
  const stored = await secureStore.read(SPACE_KEY);
  if (selectionSeq !== seq) return;
  setSelectedSpace(stored ?? "");
  await recoverSpaceRollback(apiBase, seq);
}

async function recoverSpaceRollback(apiBase: string, seq: number) {
  const rollback = await secureStore.read(ROLLBACK_KEY);
  if (!rollback || selectionSeq !== seq) return;
  const spaceId = rollbackSpace(rollback, apiBase);
  if (!spaceId) {
    await clearSpaceRollback();
    return;
  }
  setSelectedSpace(spaceId);
  if (await storeSelectedSpace(spaceId)) await clearSpaceRollback();
  else await clearStoredSpace(); // the record stays for the next start
}

function rollbackSpace(stored: string, apiBase: string): string {
  try {
    const record = asRecord(JSON.parse(stored));
    const { spaceId } = record;
    return record["apiBase"] === apiBase && typeof spaceId === "string" ? spaceId : "";
  } catch {
    return "";
  }
}

/** Also what is stored, when nothing has been selected since the start. */
export async function snapshotSpace(): Promise<string> {
  return selected.read() || ((await secureStore.read(SPACE_KEY)) ?? "");
}

/**
 * False when another selection came later, when the device could not store this one, or when
 * `isStillWanted` says no at the moment of the switch.
 */
export async function selectSpace(spaceId: string, isStillWanted = () => true): Promise<boolean> {
  selectionSeq += 1;
  const seq = selectionSeq;
  if (spaceId === selected.read()) return true; // also on a device that stores nothing more
  if (!(await clearSpaceRollback()) || selectionSeq !== seq || !isStillWanted()) return false;

  const previous = selected.read();
  setSelectedSpace(spaceId);
  const own = selectionGeneration;
  const isStored = await storeSelectedSpace(spaceId);
  // Writes may finish in any order: the last word is the latest selection's.
  const latest = selected.read();
  if (latest && latest !== spaceId) await storeSelectedSpace(latest);
  if (isStored) {
    void resumeSelectedSpaceNotifications(spaceId, own);
    return true;
  }
  if (selected.read() === spaceId && selectionGeneration === own) {
    setSelectedSpace(previous);
    const restored = selectionGeneration;
    if (previous) await storeSelectedSpace(previous);
    void resumeSelectedSpaceNotifications(previous, restored);
  }
  return false;
}

/** Keeps a space that is already selected. */
export async function selectInitialSpace(spaceId: string): Promise<boolean> {
  return selected.read() ? true : selectSpace(spaceId);
}

export async function clearSpace(): Promise<boolean> {
  const isCleared = (await clearStoredSpace()) && (await clearSpaceRollback());
  if (isCleared) setSelectedSpace("");
  return isCleared;
}

/**
 * For the space that the server names after the selected one was deleted, when `selectSpace` failed.
 * True when the next start will find this space, or at least none that is gone.
 */
export async function adoptDeletedSpaceFallback(spaceId: string): Promise<boolean> {
  setSelectedSpace(spaceId);
  const own = selectionGeneration;
  const hasNoOldRollback = (await clearSpaceRollback()) || (await saveSpaceRollback(spaceId));
  if (hasNoOldRollback && (await storeSelectedSpace(spaceId))) {
    await clearSpaceRollback();
    void resumeSelectedSpaceNotifications(spaceId, own);
    return true;
  }
  const isCleared = await clearStoredSpace();
  const hasRollback = await saveSpaceRollback(spaceId);
  void resumeSelectedSpaceNotifications(spaceId, own);
  return hasRollback || (isCleared && (await clearSpaceRollback()));
}

/** Unless space, session or server have moved on meanwhile. Never fails. */
async function resumeSelectedSpaceNotifications(spaceId: string, own: number): Promise<void> {
  const apiBase = currentApiBase();
  const session = currentSessionGeneration();
  const token = await loadSessionToken();
  const isCurrent =
    selectionGeneration === own &&
    currentSessionGeneration() === session &&
    currentApiBase() === apiBase;
  if (!isCurrent) return;
  const { resume } = sessionBelongings().liveNotifications;
  await resume(apiBase, token, spaceId).catch(() => {});
}
