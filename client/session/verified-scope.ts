import { secureStore } from "#platform/device/secure-store.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { isSessionCurrent } from "./note-session.ts";
import {
  currentSessionGeneration,
  queueSessionWrite,
  type SessionGeneration,
  snapshotSessionToken,
  VERIFIED_SCOPE_KEY,
} from "./session.ts";
import { writeStoredValue } from "./stored-value.ts";

export interface VerifiedScope {
  apiBase: string;
  userId: string;
  /** Where the person was when the server last confirmed who they are. */
  spaceId: string;
  /** The space that they had selected then. */
  selectionId: string | null;
}

const isName = (value: unknown): value is string => typeof value === "string" && value !== "";

/** Null when it isn't whole, or another session's. */
function readScope(stored: string, token: string): VerifiedScope | null {
  const { token: owner, apiBase, userId, spaceId, selectionId } = asRecord(JSON.parse(stored));
  if (owner !== token || !isName(apiBase) || !isName(userId) || !isName(spaceId)) return null;
  if (selectionId !== null && typeof selectionId !== "string") return null;
  return { apiBase, userId, spaceId, selectionId };
}

/** A scope holds in one generation alone; that of an earlier launch in this one's first. */
let verifiedGeneration = 0;

interface KnownScope {
  scope: VerifiedScope;
  sessionGeneration: SessionGeneration;
  isStored: boolean;
}

let last: KnownScope | undefined;

const isSame = (a: VerifiedScope, b: VerifiedScope) =>
  a.apiBase === b.apiBase &&
  a.userId === b.userId &&
  a.spaceId === b.spaceId &&
  a.selectionId === b.selectionId;

/** Who is signed in at the server in use, as far as that has been read or heard by now. */
export function knownVerifiedUserId(): string | null {
  if (!last) return null;
  const { scope, sessionGeneration } = last;
  return isSessionCurrent({ sessionGeneration, apiBase: scope.apiBase }) ? scope.userId : null;
}

/** The same, and also whose session has ended, as long as their screens are open. */
export const lastVerifiedUserId = (): string | undefined => last?.scope.userId;

/** For the sign-in: what is opened from then on is nobody's. */
export const forgetVerifiedUser = (): void => void (last = undefined);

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
    const scope = readScope(stored, token.value);
    // One that was saved since this read began is the newer one.
    if (scope && last?.sessionGeneration !== generation) {
      last = { scope, sessionGeneration: generation, isStored: true };
    }
    return scope;
  } catch {
    return null;
  }
}

/** Does nothing once the session has changed, or when the same scope is stored already. */
export async function saveVerifiedIntegrationsScope(
  generation: number,
  { apiBase, userId, spaceId, selectionId }: VerifiedScope,
): Promise<void> {
  const scope = { apiBase, userId, spaceId, selectionId };
  const isCurrent = () => generation === currentSessionGeneration();
  await queueSessionWrite(async () => {
    if (!isCurrent()) return;
    const isKnown = last?.sessionGeneration === generation && isSame(last.scope, scope);
    if (isKnown && last?.isStored) return; // a phone would have to encrypt it again
    const token = await snapshotSessionToken();
    if (!token.ok || !token.value || !isCurrent()) return;
    const own = { scope, sessionGeneration: generation, isStored: false };
    last = own;
    const stored = JSON.stringify({ ...scope, token: token.value });
    own.isStored = await writeStoredValue(VERIFIED_SCOPE_KEY, stored);
    if (own.isStored && isCurrent()) verifiedGeneration = generation;
  });
}
