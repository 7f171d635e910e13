import { t } from "#i18n/t.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { defaultApiBase } from "./address.ts";
import { invalidateArtifactCacheSession, renewArtifactCacheSession } from "./artifact-session.ts";
import { sessionBelongings } from "./belongings.ts";
import { currentApiBase, isApiBaseKnown, retryApiBase } from "./server.ts";
import { clearStoredValue } from "./stored-value.ts";
import { createTaskQueue } from "./task-queue.ts";

/** Moves with every change of the token: whoever waits notes it first and compares it after. */
export type SessionGeneration = number;

export type TokenSnapshot = { ok: true; value: string } | { ok: false };

const TOKEN_KEY = "velmorix.session_token";
export const VERIFIED_SCOPE_KEY = "velmorix.integrations-scope";

let generation: SessionGeneration = 0;
/** Trails `generation` while a change is under way. */
let readyGeneration = 0;
/** Stays set when a change could not be stored: the device then counts as signed out. */
let isWriting = false;
/** A token that the device refused to store but that still holds until the next change. */
let memoryToken: string | undefined;

const cleaners = new Set<() => void>();
const changes = createListeners();

/** Keeps the token and the verified scope, which names it, from overtaking each other. */
export const queueSessionWrite = createTaskQueue();

export const currentSessionGeneration = (): SessionGeneration => generation;
export const currentReadySessionGeneration = (): SessionGeneration => readyGeneration;

export function subscribeSessionGeneration(listener: () => void): () => void {
  return changes.subscribe(() => attempt(listener));
}

/**
 * For the caches of code that comes later than the first screen: they are cleared at every change,
 * in the order in which they came, after those that `client/account/sign-out.ts` lists.
 */
export function registerSessionDiskCache(cleaner: () => void): void {
  cleaners.add(cleaner);
}

function attempt(step: () => void) {
  try {
    step();
  } catch {
    // One that fails must not keep the others from hearing that the session changed.
  }
}

function moveGeneration(): SessionGeneration {
  generation += 1;
  changes.notify();
  return generation;
}

function publishSessionGeneration() {
  readyGeneration = generation;
  changes.notify();
}

function finishChange(token?: string) {
  isWriting = false;
  memoryToken = token;
  publishSessionGeneration();
}

/** Removes what belonged to the last session. Resolves when nothing of it is stored any more. */
function invalidateSessionCaches(): Promise<unknown> {
  attempt(sessionBelongings().clearUnsentMessages);
  return clearSessionCaches(invalidateArtifactCacheSession);
}

function clearSessionCaches(changeFolder: () => Promise<void>): Promise<unknown> {
  for (const step of [...sessionBelongings().clearCaches, ...cleaners]) attempt(step);
  const changed = changeFolder().catch(() => {}); // then the next session finds no folder
  return queueSessionWrite(async () => {
    await changed;
    await clearStoredValue(VERIFIED_SCOPE_KEY);
  });
}

/** From here on the old token can't be read any more. */
function startWriting(): SessionGeneration {
  isWriting = true;
  memoryToken = undefined;
  return moveGeneration();
}

/** The token is for the stored server alone, and callers may hold the default in its place. */
function haveCallersItsServer() {
  if (isApiBaseKnown()) return true;
  retryApiBase();
  return isApiBaseKnown() && currentApiBase() === defaultApiBase();
}

export async function saveSessionToken(
  token: string,
  cleanUp = invalidateSessionCaches,
): Promise<void> {
  if (!haveCallersItsServer()) throw new Error(t("Could not continue"));
  const own = startWriting();
  const cleaned = cleanUp();
  await queueSessionWrite(() => secureStore.write(TOKEN_KEY, token));
  await cleaned;
  if (generation === own) finishChange();
}

async function clearStoredSessionToken(own: SessionGeneration) {
  const isCleared = await clearStoredValue(TOKEN_KEY);
  if (generation === own) isWriting = !isCleared;
  await sessionBelongings().clearStoredChoices();
  return isCleared;
}

/** True when the device no longer holds the token. */
export async function clearSessionToken(): Promise<boolean> {
  const own = startWriting();
  const cleaned = invalidateSessionCaches();
  const clearing = queueSessionWrite(() => clearStoredSessionToken(own));
  await sessionBelongings()
    .liveNotifications.stop(true)
    .catch(() => {});
  const isCleared = await clearing;
  await cleaned;
  if (generation === own) publishSessionGeneration();
  return isCleared;
}

/** When the device can't store the token, it still holds until the next change. */
async function saveOrRemember(token: string, cleanUp?: () => Promise<unknown>) {
  const before = generation;
  try {
    await saveSessionToken(token, cleanUp);
  } catch (error) {
    if (generation === before + 1) finishChange(token);
    throw error;
  }
}

/** Puts a token back after a change of server that failed. Never fails. */
export async function restoreSessionToken(token: string): Promise<void> {
  const own = moveGeneration();
  const cleaned = invalidateSessionCaches();
  if (token) {
    await saveOrRemember(token).catch(() => {});
    return;
  }
  await cleaned;
  if (generation === own) finishChange();
}

/** False when the session has changed since `expected` was read. */
export async function replaceSessionTokenIfCurrent(
  expected: SessionGeneration,
  token: string,
): Promise<boolean> {
  if (generation !== expected) return false;
  await saveOrRemember(token);
  return true;
}

/**
 * For another token of the person who is signed in: what they have written but not sent stays, and
 * leaves with the new token. False when the session has changed since `expected` was read.
 */
export async function renewSessionTokenIfCurrent(
  expected: SessionGeneration,
  token: string,
): Promise<boolean> {
  if (generation !== expected) return false;
  const remembered = memoryToken;
  const loadOldToken = async () => remembered ?? (await secureStore.read(TOKEN_KEY)) ?? "";
  await saveOrRemember(token, () =>
    clearSessionCaches(() => renewArtifactCacheSession(loadOldToken, token)),
  );
  return true;
}

/** "" for nobody, and while a change is under way. */
export async function snapshotSessionToken(): Promise<TokenSnapshot> {
  if (!haveCallersItsServer()) return { ok: false };
  if (memoryToken !== undefined) return { ok: true, value: memoryToken };
  if (isWriting) return { ok: true, value: "" };
  const own = generation;
  try {
    const stored = await secureStore.read(TOKEN_KEY);
    const isCurrent = generation === own && !isWriting;
    return { ok: true, value: isCurrent ? (stored ?? "") : "" };
  } catch {
    return { ok: false };
  }
}

export async function loadSessionToken(): Promise<string> {
  const snapshot = await snapshotSessionToken();
  return snapshot.ok ? snapshot.value : "";
}
