import {
  clearSpaceRollback,
  clearStoredSpace,
  selectedSpaceId,
  setSelectedSpace,
  spaceSelectionGeneration,
  storeSelectedSpace,
} from "../session/space.ts";

export type RepeatCall = (procedure: string, input: unknown) => Promise<unknown>;

interface RefusedCall {
  procedure: string;
  input: unknown;
  spaceId: string;
  /** What the server said. */
  message: string;
}

/** These make sense without a space too. */
const repeatable = new Set(["spaces/list", "me"]);

export function isSelectedSpace(spaceId: string, selectionGeneration: number): boolean {
  return selectedSpaceId() === spaceId && spaceSelectionGeneration() === selectionGeneration;
}

/**
 * The server no longer accepts the selected space: someone may have deleted it. Without one it tells
 * whether the session itself still holds; only then is the selection given up for good.
 */
export async function recoverFromRefusedSpace(
  { procedure, input, spaceId, message }: RefusedCall,
  repeat: RepeatCall,
): Promise<unknown> {
  const isRepeatable = repeatable.has(procedure);
  setSelectedSpace("");
  let output: unknown;
  try {
    output = await (isRepeatable ? repeat(procedure, input) : repeat("spaces/list", {}));
  } catch (error) {
    if (!selectedSpaceId()) setSelectedSpace(spaceId);
    throw error;
  }
  if (!selectedSpaceId()) await clearStaleSpaceSelection();
  if (isRepeatable) return output;
  throw new Error(message);
}

async function clearStaleSpaceSelection() {
  await clearStoredSpace();
  await clearSpaceRollback();
  // Someone may have chosen a space meanwhile, and its id was cleared with the old one.
  const chosen = selectedSpaceId();
  if (!chosen) return;
  const generation = spaceSelectionGeneration();
  await storeSelectedSpace(chosen);
  const latest = selectedSpaceId();
  if (latest && spaceSelectionGeneration() !== generation) await storeSelectedSpace(latest);
}
