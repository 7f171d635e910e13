import { rpc } from "#client/api/rpc.ts";
import { adoptDeletedSpaceFallback, selectedSpaceId, selectSpace } from "#client/session/space.ts";
import { t } from "#i18n/t.ts";
import type { InboxSpace } from "../types.ts";

/** Loads the inbox again. */
type Refresh = () => Promise<unknown>;

export const canDeleteInboxSpace = ({ isDefault, canDelete }: InboxSpace): boolean =>
  !isDefault && canDelete === true;

export function deleteSpaceTitle({ name, botCount, bots }: InboxSpace): string {
  const count = botCount ?? bots.length;
  if (count === 0) return t("Delete {name}?", { name });
  return count === 1
    ? t("Delete {name} and its bot?", { name })
    : t("Delete {name} and its {count} bots?", { name, count });
}

/** False when the space couldn't be selected; then nothing is loaded. */
export const selectInboxSpace = (spaceId: string, refresh: Refresh): Promise<boolean> =>
  refreshIf(selectSpace(spaceId), refresh);

/** The same for the space that `removeInboxSpace` couldn't select. */
export const retryInboxSpaceFallback = (spaceId: string, refresh: Refresh): Promise<boolean> =>
  refreshIf(adoptDeletedSpaceFallback(spaceId), refresh);

async function refreshIf(selection: Promise<boolean>, refresh: Refresh): Promise<boolean> {
  const isSelected = await selection.catch(() => false);
  if (isSelected) await refresh();
  return isSelected;
}

/**
 * Deletes a space, and moves to the server's choice when it was the selected one. Gives the id of a
 * space that is still to be selected, or null. Fails when the server keeps the space.
 */
export async function removeInboxSpace(spaceId: string, refresh: Refresh): Promise<string | null> {
  const { activeSpaceId } = await rpc("spaces/remove", { spaceId });
  if (selectedSpaceId() !== spaceId) {
    await refresh();
    return null;
  }
  const isMoved =
    (await selectSpace(activeSpaceId).catch(() => false)) ||
    (await adoptDeletedSpaceFallback(activeSpaceId).catch(() => false));
  await refresh();
  return isMoved ? null : activeSpaceId;
}
