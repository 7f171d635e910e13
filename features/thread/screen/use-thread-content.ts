/*
 * Gathers the data of one chat screen into a single object that later hooks and views read. The
 * read state supplies `threadKey`, the snapshot supplies the messages, and the roster supplies the
 * bots; feedback, transcript, titles and the mention catalog are derived from these. Values known
 * in several places fall back from the fresher source to the one available sooner, so a title can
 * show before the snapshot has loaded. Two effects act outside the render: one writes the shown
 * thread's id into a ref, the other requests the catalog.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useMemo } from "react";
import { useThreadFeedback } from "#client/outbox/thread-feedback.ts";
import { useInboxBot, useInboxGroup } from "#client/stores/search-inbox.ts";
import { useI18n } from "#i18n/t.ts";
import { chatUserBubbleColors } from "#shared/avatars/bot-colors.ts";
import { newClientId } from "#shared/composer/client-id.ts";
import { displayName } from "#shared/text/display-names.ts";
import { threadParts } from "#shared/thread/live-messages.ts";
import type { LoadedThread } from "#shared/thread/loaded-thread.ts";
import { useThreadAttachments } from "../attachments/use-thread-attachments.ts";
import { namesUnknownMention } from "../composer/unknown-mention.ts";
import { useThreadMentionCatalog } from "../composer/use-mention-catalog.ts";
import { threadGroupMembers } from "../history/group-members.ts";
import { useThreadRead } from "../history/use-thread-read.ts";
import { useThreadSnapshot } from "../history/use-thread-snapshot.ts";
import { useThreadTranscript } from "../history/use-thread-transcript.ts";
import { useThreadAccount } from "./use-thread-account.ts";
import { useThreadBots } from "./use-thread-bots.ts";
import type { ThreadPlace } from "./use-thread-place.ts";

export interface ThreadProps {
  /** The session that the person was verified in. */
  sessionEpoch: number;
  userId: string;
}

/** Everything that the screen knows: the thread, its bots, and what hasn't been sent yet. */
export function useThreadContent(place: ThreadPlace, { userId, sessionEpoch }: ThreadProps) {
  const { botId, groupId, inGroup, readOnly, focused, name, threadId, activeBotId } = place;
  const { t } = useI18n();
  const read = useThreadRead({ botId, groupId, focused, readOnly });
  const history = useThreadSnapshot();
  const { snap } = history;
  const roster = useThreadBots({ botId, groupId, name, activeBotId });
  const { mentionBots, mentionGroups } = roster;
  // A string compares by value, so it can serve as an effect dependency where a new array would
  // differ on each render. Missing ids become null and keep their position: bot "b1" without a
  // group or thread gives `["u1",3,"b1",null,null]`.
  const screenKey = JSON.stringify([userId, sessionEpoch, botId, groupId, threadId]);
  const catalog = useThreadMentionCatalog(screenKey, mentionBots, focused);
  const { threadKey } = read;
  const shown = useMemo(() => ownSeqs(snap, threadKey), [snap, threadKey]);
  // Without a snapshot this is an empty set, whereas `shown` is undefined then.
  const arrived = useMemo(
    () => new Set(snap?.messages.map(({ clientNonce }) => clientNonce)),
    [snap],
  );
  const feedback = useThreadFeedback(threadKey, newClientId, shown, arrived);
  const transcript = useThreadTranscript(snap?.messages, inGroup);
  const inboxBot = useInboxBot(botId ?? "");
  const inboxGroup = useInboxGroup(groupId ?? "");
  const account = useThreadAccount(focused);
  const { uploadConfig } = account;
  const attachments = useThreadAttachments({ botId, groupId, readOnly, uploadConfig });

  const currentBot = botId ? mentionBots.find(({ id }) => id === botId) : undefined;
  // Id and color come from the same record, so the bubble isn't colored from a mix of roster and
  // inbox.
  const { id: currentId, color } = currentBot ?? inboxBot ?? {};
  const userBubble = useMemo(
    () => (currentId && color ? chatUserBubbleColors(color, currentId) : undefined),
    [currentId, color],
  );
  const titleBot = currentBot ?? inboxBot;
  // The route's name is the one that the chat was opened with: it doesn't follow a renaming.
  const titleName = currentBot?.name ?? inboxGroup?.name ?? name ?? inboxBot?.name;
  const notificationThreadId = snap?.threadId ?? threadId ?? currentBot?.threadId;
  const { activeThreadId: activeThreadRef } = read;
  // Has no dependency list, so it runs after every commit. As a layout effect it comes before the
  // passive effects of that commit, which thus find the new id in the ref.
  useLayoutEffect(() => {
    activeThreadRef.current = notificationThreadId;
  });

  const settled = threadParts(snap?.messages ?? noMessages).settled;
  const namesUnknown = useMemo(
    // Until the bots are known, every name would be an unknown one.
    () => mentionBots.length > 0 && namesUnknownMention(settled, mentionBots),
    [settled, mentionBots],
  );
  // An effect event calls the latest callback without being a dependency, so a new function
  // identity alone doesn't request the catalog again.
  const loadCatalog = useEffectEvent(catalog.onMentionRequested);
  // Runs when an unknown name first turns up, and again if the account, session or chat changes
  // while one is still there.
  useEffect(() => {
    if (namesUnknown) loadCatalog();
  }, [namesUnknown, screenKey]);

  // Once a snapshot exists, only its run decides `currentBotStatus`: without a run it is
  // undefined, even if `titleBot` still has a status.
  return {
    userId,
    sessionEpoch,
    read,
    history,
    account,
    attachments,
    roster,
    catalog,
    feedback,
    transcript,
    currentBot,
    userBubble,
    titleBot,
    titleName,
    title: displayName(titleName, inGroup ? t("Group") : t("Bot")),
    notificationThreadId,
    currentBotStatus: snap ? snap.run?.status : titleBot?.status,
    groupMembers: threadGroupMembers(groupId, snap, mentionGroups),
  };
}

export type ThreadContent = ReturnType<typeof useThreadContent>;

/**
 * One shared array, so renders without a snapshot pass the same reference.
 */
const noMessages: LoadedThread["messages"] = [];

/** The numbers of the person's messages in the thread. Nothing while another one is shown. */
function ownSeqs(snap: LoadedThread | null, threadKey: string | undefined) {
  if (!snap || (snap.groupId ?? snap.botId) !== threadKey) return undefined;
  const own = snap.messages.filter(({ role }) => role === "user");
  // Tests for undefined, not falsiness, so a `seq` of 0 stays: 0, undefined, 4 gives {0, 4}.
  return new Set(own.flatMap(({ seq }) => (seq === undefined ? [] : [seq])));
}
