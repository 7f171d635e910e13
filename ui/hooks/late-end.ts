import { createListeners } from "#shared/state/listeners.ts";

const lateEnd = createListeners();
/** An action has ended after its person had left. What they see by then may come from before it. */
export const onLateEnd = lateEnd.subscribe;
export const notifyLateEnd = lateEnd.notify;
