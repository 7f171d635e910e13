import { z } from "zod";
import { secureStore } from "#platform/secure-store.ts";
import {
  currentSessionGeneration,
  queueSessionWrite,
  snapshotSessionToken,
  VERIFIED_SCOPE_KEY,
} from "./session.ts";
import { writeStoredValue } from "./stored-value.ts";

const VerifiedScopeSchema = z.object({
  apiBase: z.string().min(1),
  userId: z.string().min(1),
  /** Where the person was when the server last confirmed who they are. */
  spaceId: z.string().min(1),
  /** The space that they had selected then. */
  selectionId: z.string().nullable(),
});
export type VerifiedScope = z.infer<typeof VerifiedScopeSchema>;

const StoredScopeSchema = VerifiedScopeSchema.extend({ token: z.string() });

/** A scope holds in one generation alone; that of an earlier launch in this one's first. */
let verifiedGeneration = 0;

/** Lets saved data be opened before the server answers. */
export async function loadVerifiedIntegrationsScope(): Promise<VerifiedScope | null> {
  const generation = currentSessionGeneration();
  const isCurrent = () =>
    generation === verifiedGeneration && generation === currentSessionGeneration();
  if (!isCurrent()) return null;
  try {
    const token = await snapshotSessionToken();
    const stored = await secureStore.read(VERIFIED_SCOPE_KEY);
    if (!token.ok || !token.value || !stored || !isCurrent()) return null;
    const { token: owner, ...scope } = StoredScopeSchema.parse(JSON.parse(stored));
    return owner === token.value ? scope : null;
  } catch {
    return null;
  }
}

/** Does nothing once the session has changed. */
export async function saveVerifiedIntegrationsScope(
  generation: number,
  scope: VerifiedScope,
): Promise<void> {
  const isCurrent = () => generation === currentSessionGeneration();
  await queueSessionWrite(async () => {
    if (!isCurrent()) return;
    const token = await snapshotSessionToken();
    if (!token.ok || !token.value || !isCurrent()) return;
    const stored = JSON.stringify({ ...scope, token: token.value });
    const isStored = await writeStoredValue(VERIFIED_SCOPE_KEY, stored);
    if (isStored && isCurrent()) verifiedGeneration = generation;
  });
}
