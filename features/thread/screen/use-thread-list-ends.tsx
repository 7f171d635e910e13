/*
 * Builds the elements that frame the list of messages: the button for older ones, the run error,
 * the bubbles of unsent sends and the working footer. They are made from the loaded content, the
 * controls and the current work. A part that doesn't apply is undefined, or an empty array in the
 * case of the bubbles.
 */
import { Fragment, useSyncExternalStore } from "react";
import { subscribeServerReachable } from "#client/api/reachability.ts";
import { isLineMoving } from "#client/outbox/outbox.ts";
import type { UnsentSend } from "#client/outbox/unsent-send.ts";
import { FailedSendBubble } from "#features/messages/bubble/failed-send-bubble.tsx";
import { activityLabel, mayNameApp } from "#features/messages/presentation/tool-display.ts";
import { useToolApps } from "#features/messages/presentation/use-tool-apps.ts";
import { useI18n } from "#i18n/t.ts";
import { liveEndRunError } from "../history/live-end-error.ts";
import { withoutEchoes } from "../rows/early-echoes.ts";
import { LoadEarlierButton } from "../rows/load-earlier-button.tsx";
import { UnsentTime } from "../rows/unsent-time.tsx";
import { ThreadWorkingFooter } from "../rows/working-footer.tsx";
import { ThreadErrorNotice } from "../run-errors/error-notice.tsx";
import type { ThreadWork } from "./thread-work.ts";
import type { ThreadContent } from "./use-thread-content.ts";
import type { ThreadControls } from "./use-thread-controls.ts";

/** What stands before the oldest and after the newest message. */
export function useThreadListEnds(
  { history, feedback, account, userBubble, transcript }: ThreadContent,
  { scroll, paging, send, runError }: ThreadControls,
  { bots, taskTitle, activity }: ThreadWork,
) {
  const { t } = useI18n();
  // The loose comparison treats a null cursor, an undefined one and a missing snapshot alike:
  // there is nothing older to offer.
  const hasOlder = history.snap?.olderCursor != null;
  const error = liveEndRunError(runError.normalizedRunError, scroll.pinnedNewerCursor);
  // A change of the outbox draws this anew in any case.
  const isMoving = useSyncExternalStore(subscribeServerReachable, isLineMoving);
  // A queued send counts as next only while the line moves. If the line stands still, the same
  // entry is drawn as waiting.
  const isNextInLine = ({ state }: UnsentSend) => state === "queued" && isMoving;
  // Compared with the snapshot, so a send whose message is already there isn't drawn twice.
  const unsentSends = withoutEchoes(feedback.unsentSends, history.snap?.messages);
  // Skips messages without a time. If the newest has none, the time of the one before it is used.
  const lastTime = transcript.reactionView.visibleMessages.findLast((each) => each.createdAt);
  const apps = useToolApps(activity?.tool ? mayNameApp(activity.tool) : false);
  // Stays undefined without an activity, and the footer then falls back to the general "Working…"
  // label.
  const doing = activity && activityLabel(activity, apps, t);
  // Only the first unsent entry gets a time line, so three waiting sends share one, and none is
  // drawn before the snapshot has loaded. In the footer a task title wins over the label of the
  // activity, though the app and the bot of the activity are still passed along.
  return {
    loadEarlierControl: hasOlder ? (
      <LoadEarlierButton
        loading={paging.loadingOlder}
        onPress={() => void paging.loadOlderMessages()}
      />
    ) : undefined,
    errorNotice: error ? (
      <ThreadErrorNotice
        summary={error.summary}
        resetAt={error.resetAt}
        action={runError.runErrorAction}
        onDetails={() => runError.setDetailsOpen(true)}
      />
    ) : undefined,
    failedSendBubbles: unsentSends.map((entry, index) => (
      <Fragment key={entry.clientNonce}>
        {index === 0 && history.snap ? (
          <UnsentTime
            previous={lastTime?.createdAt}
            isSending={isNextInLine(entry) || entry.state === "pending"}
          />
        ) : null}
        <FailedSendBubble
          attempt={entry}
          isNextInLine={isNextInLine(entry)}
          needsModel={account.needsModel}
          onRetry={send.retry}
          onDelete={feedback.discard}
          userBubble={userBubble}
        />
      </Fragment>
    )),
    workingFooter: (
      <ThreadWorkingFooter
        bots={bots}
        atBottom={!scroll.state.detached}
        label={
          taskTitle
            ? t("Background task · {title}", { title: taskTitle })
            : (doing?.text ?? t("Working…"))
        }
        labelBotId={activity?.botId}
        app={doing?.app}
      />
    ),
  };
}
