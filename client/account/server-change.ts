import { t } from "#i18n/t.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { resumeLiveNotifications } from "../notifications/live-notifications.ts";
import {
  type AddressResult,
  API_BASE_STORAGE_KEY,
  defaultApiBase,
  normalizeApiBase,
  storedApiBase,
} from "../session/address.ts";
import {
  currentApiBase,
  isApiBaseKnown,
  readApiBase,
  retryApiBase,
  setCachedApiBase,
} from "../session/server.ts";
import {
  clearSessionToken,
  restoreSessionToken,
  snapshotSessionToken,
} from "../session/session.ts";
import {
  clearSpaceRollback,
  clearStoredSpace,
  loadSelectedSpace,
  saveSpaceRollback,
  setSelectedSpace,
  snapshotSpace,
  spaceSelectionSeq,
  storeSelectedSpace,
} from "../session/space.ts";
import { writeStoredValue } from "../session/stored-value.ts";
import { sayGoodbye } from "./sign-out.ts";

interface Credentials {
  token: string;
  spaceId: string;
}

let loading: Promise<void> | undefined;

/** Reads the server and the space of the last launch, once for all who wait for them. */
export async function loadApiBase(): Promise<string> {
  await (loading ??= loadServerAndSpace());
  return currentApiBase();
}

async function loadServerAndSpace() {
  const seq = spaceSelectionSeq();
  const apiBase = await secureStore.read(API_BASE_STORAGE_KEY).then(storedApiBase, readApiBase);
  if (apiBase === undefined) {
    loading = undefined; // `retryApiBase` or the next start of the layout tries again
    return;
  }
  setCachedApiBase(apiBase);
  await loadSelectedSpace(apiBase, seq).catch(() => {}); // then the server names the space
}

/** Moving to another server signs the person out of this one. */
export async function saveApiBase(typed: string): Promise<AddressResult> {
  const address = normalizeApiBase(typed);
  if (!address.ok) return address;
  if (address.url === defaultApiBase()) return resetApiBase();
  return changeServer(
    address.url,
    () => writeStoredValue(API_BASE_STORAGE_KEY, address.url),
    t("Could not save the server URL"),
  );
}

export async function resetApiBase(): Promise<AddressResult> {
  const address = defaultApiBase();
  const isSame = address === currentApiBase();
  return changeServer(
    address,
    async () => (await removeCustomAddress()) || isSame,
    t("Could not clear the custom server URL"),
  );
}

async function removeCustomAddress() {
  try {
    await secureStore.remove(API_BASE_STORAGE_KEY);
    return true;
  } catch {
    return false;
  }
}

async function changeServer(
  url: string,
  storeAddress: () => Promise<boolean>,
  failure: string,
): Promise<AddressResult> {
  retryApiBase();
  const left = await captureApiRequestContext().catch(() => undefined);
  let previous: Credentials | undefined;
  if (url !== currentApiBase() || !isApiBaseKnown()) {
    previous = await clearCredentialsForEndpointChange();
    if (!previous) return { ok: false, error: t("Could not clear the previous server session") };
  }
  if (!(await storeAddress())) {
    if (previous) await restoreCredentials(previous);
    return { ok: false, error: failure };
  }
  // Not before: a change that fails goes back to this session.
  if (previous?.token && left) void sayGoodbye(left);
  setCachedApiBase(url);
  await clearSpaceRollback();
  return { ok: true, url };
}

/**
 * What was cleared, so that it can come back when the change fails later. An app that is ended
 * before the new address is stored finds the old space in the rollback record.
 */
async function clearCredentialsForEndpointChange(): Promise<Credentials | undefined> {
  const token = await snapshotSessionToken();
  const spaceId = await snapshotSpace().catch(() => undefined);
  if (!token.ok || spaceId === undefined) return undefined;
  const hasRollback = await (spaceId ? saveSpaceRollback(spaceId) : clearSpaceRollback());
  if (!hasRollback) return undefined;

  const previous = { token: token.value, spaceId };
  const isSignedOut = await clearSessionToken();
  setSelectedSpace("");
  if ((await clearStoredSpace()) && isSignedOut) return previous;
  await restoreCredentials(previous);
  return undefined;
}

async function restoreCredentials({ token, spaceId }: Credentials) {
  if (token) await restoreSessionToken(token);
  if (spaceId) {
    setSelectedSpace(spaceId);
    if (await storeSelectedSpace(spaceId)) await clearSpaceRollback();
  }
  if (token) await resumeLiveNotifications(currentApiBase(), token, spaceId).catch(() => {});
}
