import { createTaskQueue } from "#client/session/task-queue.ts";
import { microphone } from "#platform/media/microphone.ts";
import { notificationService } from "#platform/runtime/native-modules.ts";
import { abortableDelay, requestDeadline, withAbort } from "#shared/net/cancellation.ts";

const START_TIMEOUT_MS = 5000;
const RETRY_MS = 3000;
const MAX_RETRIES = 20;

/** Starts and stops have to reach the service in the order in which they were asked for. */
const serialized = createTaskQueue();

/** Whether the phone's service now keeps the call alive in the background. Never fails. */
export function startCallBackground(botName: string): Promise<boolean> {
  return serialized(async () => {
    const service = notificationService();
    if (!service) return false;
    const { signal, dispose } = requestDeadline(START_TIMEOUT_MS, "");
    try {
      return await withAbort(service.startCall(botName), signal);
    } finally {
      dispose();
    }
  }).catch(() => false);
}

export const stopCallBackground = (): Promise<void> =>
  serialized(async () => notificationService()?.stopCall()).catch(() => {});

/** The service may only start once the microphone is allowed, which the call is still asking for. */
export async function keepStartingBackground(botName: string, signal: AbortSignal) {
  if (!notificationService()) return false;
  for (let retries = 0; retries <= MAX_RETRIES && !signal.aborted; retries += 1) {
    const isAllowed = await microphone.isAllowed();
    if (isAllowed && !signal.aborted && (await startCallBackground(botName))) return true;
    await abortableDelay(RETRY_MS, signal);
  }
  return false;
}
