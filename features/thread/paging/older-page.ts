import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { prependMobileMessagePage } from "#client/thread/thread-refresh.ts";
import type { ThreadMessagePage } from "#contract/messages/message.ts";
import { t } from "#i18n/t.ts";
import { keepMessageIdentity } from "#shared/thread/message-identity.ts";
import { chatAddress } from "#shared/thread/thread-target.ts";
import type { ThreadHistory } from "../history/types.ts";
import type { ThreadPaging } from "./paging-context.ts";

/** Puts the next older page in front of what is loaded. */
export async function loadOlderMessages({
  latest,
  isLoadingOlder,
  showLoading,
}: ThreadPaging): Promise<void> {
  const { history } = latest();
  const chat = chatAddress(latest());
  if (!chat || isLoadingOlder.current || history.snapRef.current?.olderCursor == null) return;
  isLoadingOlder.current = true;
  history.loadingOlderContent.current = true;
  showLoading({ loadingOlder: true });
  try {
    const page = await fetchPageAbove(history, (before) =>
      rpc("threads/messages", { ...chat, before, includePeerReceipts: true }),
    );
    latest().setError("");
    if (page) showOlderPage(history, page);
    else history.loadingOlderContent.current = false;
  } catch (error) {
    history.loadingOlderContent.current = false;
    latest().setError(errorText(error, t("Could not load earlier messages")));
  } finally {
    isLoadingOlder.current = false;
    showLoading({ loadingOlder: false });
  }
}

/** Nothing when the history has started over or another window is open by then. */
async function fetchPageAbove(
  history: ThreadHistory,
  fetchPage: (before: number) => Promise<ThreadMessagePage>,
): Promise<ThreadMessagePage | undefined> {
  const epoch = history.historyEpoch.current;
  const window = history.pinnedAroundRef.current;
  const olderCursor = () => history.snapRef.current?.olderCursor ?? undefined;
  let before = olderCursor();
  while (before !== undefined) {
    const page = await fetchPage(before);
    const isOvertaken =
      history.historyEpoch.current !== epoch || history.pinnedAroundRef.current !== window;
    if (isOvertaken) return undefined;
    if (olderCursor() === before) return page;
    before = olderCursor(); // a refresh has let old messages go: this page would leave a gap
  }
  return undefined;
}

function showOlderPage(history: ThreadHistory, page: ThreadMessagePage) {
  history.expandedHistoryThread.current = page.threadId;
  const shown = history.snapRef.current;
  const grown = prependMobileMessagePage(shown, page);
  history.commitSnap(grown && keepMessageIdentity(grown, shown));
  // The list takes its next growth for this page. Without any, it would miss the next message.
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      history.loadingOlderContent.current = false;
    }),
  );
}
