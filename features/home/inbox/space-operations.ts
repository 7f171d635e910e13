/*
 * Moves the inbox to another space or deletes one, with the store marked as busy meanwhile. Both
 * ways run inside `changeSpace`, which drops running loads first and clears the marks at the end,
 * even after a failure. Once the selection has settled, the callback reloads the inbox. A failure
 * ends in an alert, and a deletion that leaves no space selected also leaves an id to recover
 * with.
 */
import { showFailure } from "#client/errors/show-failure.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import type { InboxSpace } from "../types.ts";
import {
  canDeleteInboxSpace,
  deleteSpaceTitle,
  removeInboxSpace,
  retryInboxSpaceFallback,
  selectInboxSpace,
} from "./inbox-spaces.ts";
import { type InboxStore, isSpaceUnsettled } from "./inbox-store.ts";
import { refreshInbox, showSavedSpace } from "./load-inbox.ts";

/** Hears of the space that the inbox moves to, so that no chat of another one stays open beside it. */
export type OnSelectSpace = (spaceId: string) => void;

export async function chooseSpace(
  store: InboxStore,
  spaceId: string,
  onSelectSpace: OnSelectSpace,
): Promise<void> {
  if (store.read().isChangingSpace) return;
  await changeSpace(store, async () => {
    onSelectSpace(spaceId);
    // Choosing the space that a deletion failed to move to retries that move instead of starting a
    // new selection.
    const isRecovery = spaceId === store.read().spaceRecoveryId;
    const select = isRecovery ? retryInboxSpaceFallback : selectInboxSpace;
    const isSelected = await select(spaceId, async () => {
      store.change({ spaceRecoveryId: null });
      await showSavedSpace(store, spaceId);
      await refresh(store);
    });
    if (isSelected) return;
    const notice = t("Could not switch spaces");
    store.change({ notice });
    showAlert(notice, t("Try again."));
  });
}

/** Asks first. */
export function confirmDeleteSpace(
  store: InboxStore,
  space: InboxSpace,
  onSelectSpace: OnSelectSpace,
): void {
  // Asked before the alert and again on the press, as the space or the store may have changed
  // while the alert was open.
  const isPossible = () => canDeleteInboxSpace(space) && !isSpaceUnsettled(store.read());
  if (!isPossible()) return;
  showAlert(deleteSpaceTitle(space), t("This removes the space for everyone."), [
    { text: t("Cancel"), style: "cancel" },
    {
      text: t("Delete"),
      style: "destructive",
      onPress() {
        if (isPossible()) void deleteSpace(store, space.id, onSelectSpace);
      },
    },
  ]);
}

async function deleteSpace(store: InboxStore, spaceId: string, onSelectSpace: OnSelectSpace) {
  // Read before the removal, which may move the selection. Only then must an open chat make way
  // for one of the next space.
  const wasSelected = selectedSpaceId() === spaceId;
  await changeSpace(store, async () => {
    try {
      const spaceRecoveryId = await removeInboxSpace(spaceId, async () => {
        const next = selectedSpaceId();
        if (wasSelected && next) onSelectSpace(next);
        await refresh(store);
      });
      if (spaceRecoveryId === null) return;
      store.change({ spaceRecoveryId, notice: t("Could not switch spaces") });
    } catch (error) {
      showFailure(t("Could not delete space"), error);
    }
  });
}

/** What is being loaded for the old space is dropped. */
async function changeSpace(store: InboxStore, change: () => Promise<void>) {
  // The overtaken load no longer resets `isLoading` when it ends, so that is done here.
  store.loads.begin();
  store.change({ isChangingSpace: true, spaceBusy: true, isLoading: false });
  await change().finally(() => store.change({ isChangingSpace: false, spaceBusy: false }));
}

async function refresh(store: InboxStore) {
  store.change({ isChangingSpace: false }); // else nothing would be loaded
  await refreshInbox(store);
}
