import { router } from "expo-router";
import { noteSession } from "#client/session/note-session.ts";
import {
  clearSpace,
  selectedSpaceId,
  selectSpace,
  spaceSelectionSeq,
} from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { KeyboardController } from "#platform/input/keyboard.tsx";
import { createTurns } from "#shared/state/turns.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import type { SearchRow } from "./search-rows.ts";

type RowToOpen = Pick<SearchRow, "spaceId" | "destination">;

/** Opens one search result at a time in the place of the sheet, in the result's own space. */
export function createRowOpener() {
  const opens = createTurns();
  let isReady = false;

  return {
    /** The sheet has the focus, and no row is being opened. */
    isReady: () => isReady,
    allow() {
      isReady = true;
    },
    /** The sheet is being left. An open that is under way gives its space back. */
    block() {
      opens.cancel();
      isReady = false;
    },
    async open(row: RowToOpen) {
      if (!isReady) return;
      isReady = false;
      const isCurrent = opens.begin();
      const isOpened = await openInSpace(row, isCurrent);
      if (!isOpened && isCurrent()) isReady = true;
    },
  };
}

async function openInSpace(row: RowToOpen, isCurrent: () => boolean): Promise<boolean> {
  const { spaceId } = row;
  const before = selectedSpaceId();
  const isSameSession = noteSession();
  const selection = spaceId ? selectSpace(spaceId).catch(() => false) : true;
  const own = spaceSelectionSeq();
  // A selection made elsewhere in the app wins over this one.
  const isOvertaken = () => spaceSelectionSeq() !== own;
  const holdsSpace = () => !spaceId || (!isOvertaken() && selectedSpaceId() === spaceId);

  if (!(await selection)) {
    if (isCurrent() && !isOvertaken()) showAlert(t("Could not switch spaces"), t("Try again."));
    return false;
  }
  // The chat would lay itself out around a keyboard that is on its way down.
  if (isCurrent() && holdsSpace()) await KeyboardController.dismiss();
  if (!holdsSpace()) return false;
  if (isCurrent()) {
    replaceSheet(row);
    return true;
  }
  if (spaceId && spaceId !== before && isSameSession()) {
    await (before ? selectSpace(before) : clearSpace()).catch(() => {});
  }
  return false;
}

function replaceSheet({ destination, spaceId }: RowToOpen) {
  if (destination.pathname === "/routine") {
    router.replace({ ...destination, params: { ...destination.params, spaceId } });
  } else {
    openChat({ ...destination.params, spaceId }, { replace: true });
  }
}
