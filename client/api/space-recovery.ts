import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { currentSessionGeneration } from "../session/session.ts";
import {
  clearSpaceRollback,
  clearStoredSpace,
  selectedSpaceId,
  setSelectedSpace,
  spaceSelectionGeneration,
  storeSelectedSpace,
} from "../session/space.ts";
import type { Moment } from "./moment.ts";

export type RepeatCall = (procedure: ProcedureName, input: unknown) => Promise<unknown>;

interface RefusedCall {
  procedure: ProcedureName;
  input: unknown;
  spaceId: string;
  moment: Moment;
  /** What the server said. */
  message: string;
}

/** These make sense without a space too. */
const repeatable = new Set<ProcedureName>(["spaces/list", "me"]);

interface Recovery {
  spaceId: string;
  sessionGeneration: number;
  /** Calls that were sent up to this selection carried the space. */
  selectionGeneration: number;
  output: Promise<unknown>;
}

const goneSpaces = createListeners<[spaceId: string]>();

/** The listener hears of a selected space that turns out not to exist, or no longer for this person. */
export const subscribeSpaceGone = goneSpaces.subscribe;

/** Kept after its end: other calls that carried the same space may be refused later. */
let latest: Recovery | undefined;

/**
 * The server no longer accepts the selected space: someone may have deleted it. Calls that are
 * refused for it share one recovery. Nothing when the person has moved on to another space.
 */
export function recoverFromRefusedSpace(
  call: RefusedCall,
  repeat: RepeatCall,
): Promise<unknown> | undefined {
  const { procedure, input, spaceId, moment, message } = call;
  const sessionGeneration = currentSessionGeneration();
  const isRepeatable = repeatable.has(procedure);
  const fail = () => Promise.reject(new Error(message));

  const selectionGeneration = spaceSelectionGeneration();
  if (selectedSpaceId() === spaceId && moment.selectionGeneration === selectionGeneration) {
    const ask = () => (isRepeatable ? repeat(procedure, input) : repeat("spaces/list", {}));
    const output = giveUpSpace(spaceId, ask);
    latest = { spaceId, sessionGeneration, selectionGeneration, output };
    const listed = procedure === "me" ? output.then(() => repeat("spaces/list", {})) : output;
    listed.then((list) => tellIfGone(spaceId, list)).catch(() => {});
    return isRepeatable ? output : output.then(fail);
  }

  if (latest?.spaceId !== spaceId || latest.sessionGeneration !== sessionGeneration)
    return undefined;
  if (moment.selectionGeneration > latest.selectionGeneration) return undefined;
  return latest.output.then(isRepeatable ? () => repeat(procedure, input) : fail);
}

/** One refusal doesn't mean the end of a space that the server still lists. */
function tellIfGone(spaceId: string, list: unknown) {
  const { spaces } = asRecord(list);
  if (!Array.isArray(spaces) || spaces.some(({ id }) => id === spaceId)) return;
  goneSpaces.notify(spaceId);
}

/** Without a space the server tells whether the session holds. Only then is it given up for good. */
async function giveUpSpace(spaceId: string, ask: () => Promise<unknown>): Promise<unknown> {
  setSelectedSpace("");
  let output: unknown;
  try {
    output = await ask();
  } catch (error) {
    if (!selectedSpaceId()) setSelectedSpace(spaceId);
    throw error;
  }
  if (!selectedSpaceId()) await clearStaleSpaceSelection();
  return output;
}

async function clearStaleSpaceSelection() {
  await clearStoredSpace();
  await clearSpaceRollback();
  // Someone may have chosen a space meanwhile, and its id was cleared with the old one.
  const chosen = selectedSpaceId();
  if (!chosen) return;
  const generation = spaceSelectionGeneration();
  await storeSelectedSpace(chosen);
  const newest = selectedSpaceId();
  if (newest && spaceSelectionGeneration() !== generation) await storeSelectedSpace(newest);
}
