/*
 * Keeps the store's activity in step with its mode. Fetching, clearing and toggling all begin a
 * new turn on `activityFetches`, so an answer counts only if nothing has begun since.
 */
import { isRetryableError } from "#shared/net/failures.ts";
import { saveActivityMode } from "./activity-mode.ts";
import { fetchSpaceActivity } from "./fetch-activity.ts";
import { type InboxStore, noActivity } from "./inbox-store.ts";
import { retainInboxValue } from "./retain-inbox-value.ts";

/** False says that trying again is of no use. */
export async function refreshActivity(store: InboxStore): Promise<boolean | undefined> {
  if (!store.read().activityMode) {
    clearActivity(store);
    return undefined;
  }
  const isLatest = store.activityFetches.begin();
  try {
    const activity = await fetchSpaceActivity();
    if (isLatest()) store.change({ activity: retainInboxValue(store.read().activity, activity) });
    return undefined;
  } catch (error) {
    // An overtaken failure gives undefined: its false would speak for a fetch that no longer
    // matters.
    return isLatest() ? isRetryableError(error) : undefined;
  }
}

/** Also drops the answer that may be on its way. */
export function clearActivity(store: InboxStore): void {
  store.activityFetches.begin();
  store.change({ activity: noActivity });
}

export function toggleActivityMode(store: InboxStore): void {
  // An answer asked for under the old mode must not arrive under the new one.
  store.activityFetches.begin();
  const activityMode = !store.read().activityMode;
  store.change({ activityMode });
  void saveActivityMode(activityMode);
}
