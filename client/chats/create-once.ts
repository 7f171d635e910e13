import { notePlace } from "../api/note-place.ts";
import type { RpcOptions } from "../api/rpc.ts";
import { noteSession } from "../session/note-session.ts";

/** A server under load answers a creation late, and giving up early would only invite a second one. */
export const CREATION_TIMEOUT_MS = 60_000;

interface Creation<Made> {
  /** Its call takes the options: while the list is on its way, the person may select another space. */
  create: (options: RpcOptions) => Promise<Made>;
  /** Whether something that is new in the list can be what was asked for. */
  isIt: (listed: Made) => boolean;
}

/**
 * Makes one thing even if the answer to the first try was lost: the next try looks first whether the
 * server made it after all. `before` is what was there already, as far as it is known.
 */
export function createOnce<Made extends { id: string }>(list: () => Promise<Made[]>) {
  let failed: { before: Made[]; isSameSpace: () => boolean } | undefined;

  return async ({ create, isIt }: Creation<Made>) => {
    const place = notePlace();
    let before = failed?.isSameSpace() ? failed.before : undefined;
    let made: Made | undefined;
    if (before) {
      const known = new Set(before.map(({ id }) => id));
      made = (await list()).find((item) => !known.has(item.id) && isIt(item));
    } else {
      const isSameSpace = noteSession({ space: true });
      before = await list().catch(() => undefined);
      failed = before && { before, isSameSpace };
    }
    made ??= await create(await place());
    failed = undefined;
    return { made, before };
  };
}
