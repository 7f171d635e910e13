/*
 * Puts the whole chat screen together from hooks and draws it. Data runs one way: place goes into
 * content, both go into controls, and all three feed the row actions and the rows. threadWork then
 * sums up what the bots are doing, for the ends of the list and for the foot. As the hooks build
 * on each other's results, their order matters. What opens over the chat hangs either on state
 * held here, such as the text to select and the file to preview, or on state that the controls
 * hold.
 */
import { useState } from "react";
import { KeyboardAvoidingView, StyleSheet, View } from "react-native";
import { MarkdownArtifactPreview } from "#features/messages/artifacts/markdown-artifact-preview.tsx";
import type { ArtifactTarget } from "#features/messages/types.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { LateIndicator } from "#ui/controls/late-indicator.tsx";
import { READABLE_COLUMN_WIDTH } from "#ui/frame/side-insets.ts";
import { BotActionsModal } from "../header/bot-actions-modal.tsx";
import { threadHeaderFloats } from "../header/header-clearance.ts";
import { ThreadMessageList } from "../rows/message-list.tsx";
import { useThreadRows } from "../rows/use-thread-rows.tsx";
import { ThreadFetchErrorNotice } from "../run-errors/error-notice.tsx";
import { RunErrorSheet } from "../run-errors/run-error-sheet.tsx";
import { SelectionSheets } from "../selection/selection-sheets.tsx";
import { PlatformVoiceCall } from "../voice/use-thread-voice.ts";
import { DeletedNotice } from "./deleted-notice.tsx";
import { threadKeyboardOffset } from "./keyboard-layout.ts";
import { ManagedTasksButton } from "./managed-tasks-button.tsx";
import { useReplyAnnouncements } from "./reply-announcements.ts";
import { ThreadFoot } from "./thread-foot.tsx";
import { threadWork } from "./thread-work.ts";
import { type ThreadProps, useThreadContent } from "./use-thread-content.ts";
import { useThreadControls } from "./use-thread-controls.ts";
import { useThreadListEnds } from "./use-thread-list-ends.tsx";
import { useThreadPlace } from "./use-thread-place.ts";
import { useThreadRowActions } from "./use-thread-row-actions.ts";

/** The chat with one bot or with a group. */
export function Thread(props: ThreadProps) {
  const { t } = useI18n();
  const place = useThreadPlace();
  const content = useThreadContent(place, props);
  const controls = useThreadControls(place, content);
  // null means that there is no text to select. A row action sets it, and closing the sheet puts
  // null back.
  const [selectText, setSelectText] = useState<string | null>(null);
  // The preview is mounted only while a file is set, so closing it also drops the state it held.
  const [markdownFile, setMarkdownFile] = useState<ArtifactTarget>();
  // State setters stay the same functions between renders, so they can be handed over without a
  // callback around them.
  const rowActions = useThreadRowActions(place, content, controls, {
    select: setSelectText,
    previewMarkdown: setMarkdownFile,
  });
  useReplyAnnouncements(place, content);

  const { botId, groupId, inGroup, keyboard, styles, sides, insets } = place;
  const { read, history, roster, feedback, transcript, currentBot, currentBotStatus } = content;
  const { scroll, header, paging, sync, voice, runError } = controls;
  // While snap is null, LateIndicator lies over the list. A snapshot, a deletion or a fetch error
  // takes it away, so a failed first load shows its notice and no endless waiting.
  const { snap, composingBots, showingSaved, isDeleted } = history;
  // A deleted chat is read-only wherever it was opened from. The foot is then hidden rather than
  // left out of the tree: DeletedNotice reads the unsent text through composerRef, and without a
  // mounted composer it would get an empty text. The list takes over the bottom inset, which is 0
  // while the foot is in use, and the button for managed tasks goes.
  const readOnly = place.readOnly || isDeleted;
  const { sentTo } = controls.send;

  // The rows take onCall from canSpeak, whereas the foot works out its own from inCall and the
  // screen's focus, so the two can differ.
  const rows = useThreadRows({
    snap,
    userId: props.userId,
    transcript,
    rowActions,
    botId,
    groupId,
    inGroup,
    readOnly,
    onCall: !voice.canSpeak,
    displayName: content.title,
    mentionBots: roster.mentionBots,
    appMentionTargets: content.catalog.apps,
    currentBot,
    currentBotStatus,
    userBubble: content.userBubble,
    readSeq: read.readSeq,
    markedUnreadMessageId: read.markedUnreadMessageId,
    highlightedMessageId: scroll.highlightedMessageId,
  });
  // A plain function run on each render, so it sees the same snapshot and status as the rows
  // above. The foot gets isWorking alone, while the ends of the list get the whole result and so
  // have to come after it.
  const work = threadWork({ snap, inGroup, currentBot, currentBotStatus, composingBots });
  const ends = useThreadListEnds(content, controls, work);

  // The outer View carries the ref and the layout handler of keyboard, and the offset kept there
  // goes into the padding that makes room for the keyboard. It stands outside
  // KeyboardAvoidingView, so that padding doesn't change the box being measured. The fade comes
  // last among the siblings to be painted over the list.
  return (
    <View ref={keyboard.container} onLayout={keyboard.onLayout} style={screenStyles.fill}>
      <KeyboardAvoidingView
        behavior="padding"
        keyboardVerticalOffset={threadKeyboardOffset({
          os: "android", // browsers make room by themselves
          floatingHeader: threadHeaderFloats(),
          nativeHeaderHeight: place.headerHeight,
          measuredOffset: keyboard.offset,
        })}
        style={[screenStyles.fill, sides]}
      >
        <ThreadMessageList
          {...rows}
          {...ends}
          scroll={scroll}
          pinnedListHandlers={paging.pinnedListHandlers}
          threadKey={read.threadKey}
          headerClearance={place.clearance}
          bottomInset={readOnly ? insets.bottom : 0}
          visibleMessages={transcript.reactionView.visibleMessages}
          loadingNewer={paging.loadingNewer}
          showLatest={sync.showLatest}
          focusComposer={() => controls.send.composerRef.current?.focus()}
        />
        {snap || isDeleted || feedback.error ? null : (
          <View style={screenStyles.waiting}>
            <LateIndicator />
          </View>
        )}
        <View style={screenStyles.column}>
          {isDeleted ? (
            <DeletedNotice
              readText={() => controls.send.composerRef.current?.snapshot().promptText ?? ""}
            />
          ) : (
            <ThreadFetchErrorNotice error={feedback.error} showingSaved={showingSaved} />
          )}
          {sentTo ? (
            <NativeActionButton
              variant="text"
              label={t("Sent to {name}", { name: sentTo.name })}
              style={screenStyles.sentTo}
              onPress={() => controls.send.openSentTo(sentTo)}
            />
          ) : null}
          {content.account.managed && !readOnly ? (
            <ManagedTasksButton botId={botId} groupId={groupId} />
          ) : null}
          <ThreadFoot
            place={place}
            content={content}
            hidden={readOnly}
            send={controls.send}
            voice={voice}
            working={work.isWorking}
          />
        </View>
        {header.botActionsOpen ? (
          <BotActionsModal actions={header.botActions} onClose={header.closeBotActions} />
        ) : null}
        {voice.isPlatformCallOpen && botId ? (
          <PlatformVoiceCall botId={botId} name={content.title} onClose={voice.closePlatformCall} />
        ) : null}
        <SelectionSheets
          send={controls.send}
          selectText={selectText}
          onCloseSelect={() => setSelectText(null)}
        />
        {markdownFile ? (
          <MarkdownArtifactPreview
            threadTarget={{ botId, groupId }}
            target={markdownFile}
            onClose={() => setMarkdownFile(undefined)}
          />
        ) : null}
        <RunErrorSheet
          details={runError.detailsOpen ? runError.runError : null}
          action={runError.runErrorAction}
          onClose={() => runError.setDetailsOpen(false)}
        />
        <View
          style={[
            threadHeaderFloats()
              ? [styles.statusBarFade, { height: insets.top }]
              : styles.headerFade,
            screenStyles.untouchable,
          ]}
        />
      </KeyboardAvoidingView>
    </View>
  );
}

/**
 * waiting and untouchable are for views that lie over the list, and without pointerEvents "none"
 * they would swallow its taps and scrolling. column keeps the notices and the composer at a
 * readable width in the middle of a wide window.
 */
const screenStyles = StyleSheet.create({
  fill: { flex: 1 },
  column: {
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    flexShrink: 1,
    alignSelf: "center",
    paddingHorizontal: 20,
  },
  sentTo: { alignSelf: "center", marginBottom: 8 },
  untouchable: { pointerEvents: "none" },
  waiting: {
    ...StyleSheet.absoluteFill,
    alignItems: "center",
    justifyContent: "center",
    pointerEvents: "none",
  },
});
