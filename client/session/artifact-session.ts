import { secureStore } from "#platform/device/secure-store.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { writeStoredValue } from "./stored-value.ts";
import { createTaskQueue } from "./task-queue.ts";

const KEY = "velmorix.artifact-cache-session";

interface Entry {
  token: string;
  /** It becomes the name of a folder. */
  namespace: string;
  isStored: boolean;
}

let epoch = 0;
let remembered: Entry | undefined;
const queue = createTaskQueue();

const startNamespace = (token: string): Entry => ({
  token,
  namespace: `${Date.now().toString(36)}-${Math.random().toString(36).slice(2) || "0"}`,
  isStored: false,
});

const store = ({ token, namespace }: Entry) =>
  writeStoredValue(KEY, JSON.stringify({ token, namespace }));

/** Whatever asks next, even with the same token, gets a new folder. */
export async function invalidateArtifactCacheSession(): Promise<void> {
  epoch += 1;
  const unbound = startNamespace("");
  remembered = unbound;
  await queue(async () => {
    try {
      await secureStore.remove(KEY);
    } catch {
      await store(unbound);
    }
  });
}

/** The same person goes on under another token, and keeps the folder of the old one. */
export async function renewArtifactCacheSession(
  loadOldToken: () => Promise<string>,
  token: string,
): Promise<void> {
  epoch += 1;
  await queue(async () => {
    const oldToken = await loadOldToken();
    const candidate = remembered ?? (await loadEntry(oldToken));
    if (!oldToken || candidate?.token !== oldToken) return;
    const entry = { ...candidate, token };
    remembered = { ...entry, isStored: await store(entry) };
  });
}

/** Fails when the key store does: a new namespace would delete every unsent message of the old one. */
async function loadEntry(token: string): Promise<Entry | undefined> {
  const text = await secureStore.read(KEY);
  try {
    const stored = asRecord(JSON.parse(text ?? ""));
    const namespace = String(stored["namespace"]);
    const isOwn = stored["token"] === token && /^[a-z0-9]+-[a-z0-9]+$/.test(namespace);
    return isOwn ? { token, namespace, isStored: true } : undefined;
  } catch {
    return undefined;
  }
}

/** The folder for one session's files. It stays the same over launches, as long as the token does. */
export async function artifactCacheSession(token: string): Promise<string> {
  const own = epoch;
  const checkCurrent = () => {
    if (!token || epoch !== own) throw new Error("Artifact session changed");
  };
  return queue(async () => {
    checkCurrent();
    const candidate = remembered ?? (await loadEntry(token));
    checkCurrent();
    const entry = candidate?.token === token ? candidate : startNamespace(token);
    // What is stored isn't written again: a device that is full would lose the name, and with it
    // every message that waits under it.
    const isStored = entry.isStored || (await store(entry));
    checkCurrent();
    remembered = { ...entry, isStored };
    return entry.namespace;
  });
}
