import { ATTACHMENT_MAX_BYTES, ATTACHMENT_MAX_COUNT } from "#contract/messages/attachments.ts";
import {
  type DropLimits,
  type DropReceiver,
  dropReceiver,
  type FileDrop,
} from "#platform/pickers/file-drop.ts";

/** The files are released when it has finished. */
export type DropHandler = (drop: FileDrop) => Promise<void>;

const open: DropLimits = {
  enabled: true,
  maxBytes: ATTACHMENT_MAX_BYTES,
  maxFiles: ATTACHMENT_MAX_COUNT,
};
const closed: DropLimits = { ...open, enabled: false };

/** Removes the target. */
export interface DropTarget {
  (): void;
  update: (limits: DropLimits) => void;
}

/**
 * A drop goes to the target that was on top when it began. Its files may take a while to arrive,
 * and must not land in the chat that was opened meanwhile.
 */
export function createDropTargets(receiver: DropReceiver) {
  let targets: { key: string; handler: DropHandler; limits: DropLimits }[] = [];
  /** For each drop under way the key of its target; null when nobody wanted it. */
  const underWay: (string | null)[] = [];
  let unsubscribe: (() => void) | undefined;

  function onStart() {
    const top = targets.at(-1);
    underWay.push(top?.limits.enabled ? top.key : null);
  }

  async function onDrop(drop: FileDrop) {
    const key = underWay.shift();
    const target = targets.findLast((each) => each.key === key);
    unsubscribeIfIdle();
    try {
      const isEmpty = drop.files.length + drop.skipped.length === 0;
      if (target?.limits.enabled && !isEmpty) await target.handler(drop);
    } finally {
      await Promise.allSettled(drop.files.flatMap(({ uri }) => (uri ? receiver.release(uri) : [])));
    }
  }

  function unsubscribeIfIdle() {
    if (targets.length > 0 || underWay.length > 0) return;
    unsubscribe?.();
    unsubscribe = undefined;
  }

  const tellReceiver = () => receiver.setDropTarget(targets.at(-1)?.limits ?? closed);

  return function addDropTarget(key: string, handler: DropHandler, limits = open): DropTarget {
    const target = { key, handler, limits };
    targets.push(target);
    unsubscribe ??= receiver.listen(onStart, (drop) => void onDrop(drop));
    tellReceiver();
    function remove() {
      targets = targets.filter((each) => each !== target);
      tellReceiver();
      unsubscribeIfIdle();
    }
    function update(next: DropLimits) {
      target.limits = next;
      tellReceiver();
    }
    return Object.assign(remove, { update });
  };
}

const receiver = dropReceiver();

export const addDropTarget = createDropTargets(receiver);

/** The app is done with a dropped file. */
export const releaseDroppedFile = async (uri: string): Promise<void> => receiver.release(uri);
