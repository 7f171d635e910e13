import { errorText } from "#client/errors/error-text.ts";
import { loadFailureKind } from "#client/errors/load-failure.ts";
import { appBadgeGeneration } from "#client/notifications/app-badge.ts";
import { loadSavedInbox, saveInbox } from "#client/saved/saved-inbox.ts";
import { currentSession, isSessionCurrent } from "#client/session/note-session.ts";
import {
  selectedSpaceId,
  selectInitialSpace,
  spaceSelectionGeneration,
} from "#client/session/space.ts";
import type { Me } from "#contract/account/me.ts";
import type { SpaceNavigation } from "#contract/bots/spaces.ts";
import { t } from "#i18n/t.ts";
import { isRetryableError, isUnauthorizedError } from "#shared/net/failures.ts";
import { isSameRecord } from "#ui/hooks/keep.ts";
import { askInbox } from "./ask-inbox.ts";
import { type InboxContents, type InboxStore, isSpaceUnsettled } from "./inbox-store.ts";
import { retainInboxValue } from "./retain-inbox-value.ts";

/**
 * Brings the inbox up to date. False says that trying again is of no use; nothing, that this load was
 * skipped or overtaken, and then it has changed nothing.
 */
export async function loadInbox(store: InboxStore): Promise<boolean | undefined> {
  const badgeGeneration = appBadgeGeneration();
  if (isSpaceUnsettled(store.read()) || store.read().pendingReorders > 0) return undefined;
  const isLatest = store.loads.begin();
  const { apiBase, sessionGeneration } = currentSession();
  const selection = spaceSelectionGeneration();
  const isCurrent = () => isLatest() && isSessionCurrent({ apiBase, sessionGeneration });

  store.change({ notice: null, isLoading: true });
  try {
    const [navigation, me] = await askInbox();
    if (!isCurrent()) return undefined;
    const hasSpace = await selectInitialSpace(me.spaceId);
    if (!isCurrent()) return undefined;
    if (!hasSpace) throw new Error(t("Could not save the default space"));
    showContents(store, contentsOf(navigation, me));
    store.change({ loaded: { badgeGeneration }, failure: null });
    save(store, navigation, me, { apiBase, sessionGeneration });
    return true;
  } catch (error) {
    // A 401 ends the polling, but this one was only about a space that has been left.
    const hasMoved = isUnauthorizedError(error) && selection !== spaceSelectionGeneration();
    if (!isCurrent() || hasMoved) return undefined;
    const failure = {
      kind: loadFailureKind(error),
      message: errorText(error, t("Could not load bots")),
    };
    store.change({ failure: retainInboxValue(store.read().failure, failure) });
    return isRetryableError(error);
  } finally {
    if (isLatest()) store.change({ isLoading: false });
  }
}

const contentsOf = ({ current, spaces }: SpaceNavigation, me: Me): InboxContents => ({
  bots: current.bots,
  groups: current.groups,
  botSections: current.botSections,
  spaces,
  me,
});

function showContents(store: InboxStore, contents: Partial<InboxContents>) {
  const shown = store.read();
  const { bots, groups, botSections, spaces, me } = { ...shown, ...contents };
  store.change({
    bots: retainInboxValue(shown.bots, bots),
    groups: retainInboxValue(shown.groups, groups),
    botSections: retainInboxValue(shown.botSections, botSections),
    spaces: retainInboxValue(shown.spaces, spaces),
    me: retainInboxValue(shown.me, me),
  });
}

/** What each inbox last saved. To write a long one again with every poll would be felt. */
const lastSaved = new WeakMap<InboxStore, InboxContents>();

function save(
  store: InboxStore,
  navigation: SpaceNavigation,
  me: Me,
  asked: { apiBase: string; sessionGeneration: number },
) {
  const { id: spaceId } = navigation.current;
  const selectionId = selectedSpaceId();
  // Opening a chat of another space selects that one: it mustn't be remembered with these chats.
  if (selectionId !== spaceId) return;
  const { bots, groups, botSections, spaces, me: shownMe } = store.read();
  const contents = { bots, groups, botSections, spaces, me: shownMe };
  if (isSameRecord(contents, lastSaved.get(store) ?? {})) return;
  lastSaved.set(store, contents);
  saveInbox({ ...asked, userId: me.userId, spaceId, selectionId }, navigation, me);
}

/** Until the server has answered for the first time. Never fails. */
export async function showSavedInbox(store: InboxStore): Promise<void> {
  const saved = await loadSavedInbox().catch(() => null);
  if (saved && store.read().me === null) showContents(store, saved);
}

/** The chats of a space that was just selected, as they were when it was last left. Never fails. */
export async function showSavedSpace(store: InboxStore, spaceId: string): Promise<void> {
  const saved = await loadSavedInbox().catch(() => null);
  if (saved?.me.spaceId !== spaceId) return;
  const { spaces: _, ...ownContents } = saved;
  showContents(store, ownContents);
}

/** With the list's own sign that something is being loaded. */
export async function refreshInbox(store: InboxStore): Promise<void> {
  store.change({ isRefreshing: true });
  await loadInbox(store).finally(() => store.change({ isRefreshing: false }));
}
