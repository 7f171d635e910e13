import { notifications } from "#platform/device/notifications.ts";

interface ChatsOfSpace {
  bots: readonly { unread?: boolean | undefined }[];
  groups: readonly { unread?: boolean | undefined }[];
}

/** Moves when a count that is still being loaded no longer counts. */
let generation = 0;
let lastCount: number | undefined;

export const unreadChatCount = (spaces: readonly ChatsOfSpace[]): number =>
  spaces.flatMap(({ bots, groups }) => [...bots, ...groups]).filter(({ unread }) => unread).length;

export const appBadgeGeneration = (): number => generation;

/** The next count is set even when it is the same: the badge may have been changed elsewhere. */
export function forgetAppBadge(): void {
  generation += 1;
  lastCount = undefined;
}

/** Never fails. */
export async function syncAppBadge(count: number): Promise<void> {
  if (count === lastCount) return;
  lastCount = count;
  const isSet = await notifications.setBadgeCount(count).catch(() => false);
  if (!isSet && lastCount === count) lastCount = undefined;
}

/** For a count whose loading began under `ownGeneration`. */
export async function syncInboxAppBadge(count: number, ownGeneration: number): Promise<void> {
  if (ownGeneration === generation) await syncAppBadge(count);
}

/** For a change of session: what the app has told of goes with the count. Never fails. */
export async function clearAppBadge(): Promise<void> {
  forgetAppBadge();
  await notifications.clear().catch(() => {});
}
