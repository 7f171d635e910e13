/*
 * Remembers which sections a person has collapsed, in memory for drawing and as one record on the
 * device. The hook reads the record once after mounting; each toggle then replaces it in memory
 * and queues a write of the whole record. Reads and writes share one queue, so a read sees the
 * saves made before it. A record counts just for the person named in it, and for others everything
 * is open.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { createTaskQueue } from "#client/session/task-queue.ts";
import { secureStore } from "#platform/device/secure-store.ts";
import { asRecord } from "#shared/net/as-record.ts";

export const COLLAPSED_SECTIONS_KEY = "velmorix.collapsed-sections";

/** Which sections one person has collapsed. The device keeps those of the last person alone. */
interface CollapsedSections {
  /**
   * Missing when nothing was stored, or when a section was toggled before the person was known.
   */
  userId?: string | undefined;
  keys: ReadonlySet<string>;
}

/**
 * Shared as the answer for "nothing collapsed", so it must not be changed in place.
 */
const none: ReadonlySet<string> = new Set();
const queue = createTaskQueue();

/** Null when nothing usable is stored. Never fails. */
export async function loadCollapsedSections(): Promise<CollapsedSections | null> {
  try {
    // With nothing stored the text "null" is parsed, which yields no person and so ends in null as
    // well.
    const stored = await queue(() => secureStore.read(COLLAPSED_SECTIONS_KEY));
    const { userId, keys } = asRecord(JSON.parse(stored ?? "null"));
    if (typeof userId !== "string" || !Array.isArray(keys)) return null;
    return { userId, keys: new Set(keys.filter((key) => typeof key === "string")) };
  } catch {
    return null;
  }
}

/** In the order of the calls. What can't be stored is forgotten when the app ends. */
export function saveCollapsedSections(userId: string, keys: ReadonlySet<string>): void {
  // Made at the time of the call, so the queued write holds this state. The set is spread because
  // JSON would turn it into an empty object.
  const record = JSON.stringify({ userId, keys: [...keys] });
  queue(() => secureStore.write(COLLAPSED_SECTIONS_KEY, record)).catch(() => {});
}

export function useCollapsedSections(userId: string | undefined) {
  const [record, setRecord] = useState<CollapsedSections>();
  // Holds the newest record at once, while the state waits for the next render. Two toggles in a
  // row thus build on each other.
  const shown = useRef(record);

  useEffect(() => {
    async function start() {
      const stored = await loadCollapsedSections();
      // A toggle made while the read was under way has already set a record, and that one stays.
      shown.current ??= stored ?? { keys: none };
      setRecord(shown.current);
    }
    void start();
  }, []);

  const toggleCollapsed = useCallback(
    (key: string) => {
      // A copy, since the old set may be `none` or still be on screen. If the record is another
      // person's, this starts empty.
      const keys = new Set(ownKeys(shown.current, userId));
      if (!keys.delete(key)) keys.add(key);
      shown.current = { userId, keys };
      setRecord(shown.current);
      // Without a person the change lasts in memory alone.
      if (userId !== undefined) saveCollapsedSections(userId, keys);
    },
    [userId],
  );

  return { collapsed: ownKeys(record, userId), toggleCollapsed, loaded: record !== undefined };
}

const ownKeys = (record: CollapsedSections | undefined, userId: string | undefined) =>
  record && record.userId === userId ? record.keys : none;
