import type { ReactNode } from "react";
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from "react-native";
import Animated from "react-native-reanimated";
import { previewMessageText } from "#features/messages/presentation/preview-text.ts";
import { useI18n } from "#i18n/t.ts";
import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { replyAttachment } from "#shared/thread/replies.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { GlassSurface } from "#ui/controls/glass.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { AttachmentChips, type ChipAttachment } from "./attachment-chips.tsx";
import { useKeyboardPadding } from "./keyboard-padding.ts";
import { ComposerReplyPreview, ReplyDismissButton } from "./reply-preview.tsx";

export interface ThreadComposerDockProps {
  /** A thread that can only be read. The composer keeps its draft. */
  hidden: boolean;
  /** Of the strip above the dock, behind which the messages fade. */
  fadeStyle: StyleProp<ViewStyle>;
  replyTarget: LoadedMessage | null;
  replyAuthor: string;
  replyQuote: string | null;
  onDismissReply: () => void;
  threadTarget?: ThreadTarget | undefined;
  /** Which files could not be attached. */
  attachmentNotice: string | null;
  attachments: readonly ChipAttachment[];
  onRemoveAttachment: (id: string) => void;
  /** The composer shows a list, which takes the room that is left. */
  isChoosing?: boolean;
  /** The composer. */
  children: ReactNode;
}

/** In a lower window a list takes the place of what stands above the composer. */
const ROOM_FOR_ALL = 600;

/** The foot of a thread: what the next message answers and brings along, and the composer. */
export function ThreadComposerDock({
  hidden,
  fadeStyle,
  isChoosing = false,
  children,
  ...props
}: ThreadComposerDockProps) {
  const padding = useKeyboardPadding();
  const { warning } = useMobileTokens();
  const { attachmentNotice, attachments, onRemoveAttachment } = props;
  const yields = useWindowDimensions().height < ROOM_FOR_ALL && isChoosing;
  return (
    <Animated.View style={[styles.dock, padding, hidden && styles.hidden]}>
      <View style={[fadeStyle, styles.untouchable]} />
      <ScrollView
        keyboardShouldPersistTaps="always"
        style={[styles.above, isChoosing && styles.whole, yields && styles.hidden]}
        contentContainerStyle={styles.reach}
      >
        <ReplyPill {...props} />
        {attachmentNotice ? (
          <Text role="alert" numberOfLines={4} style={[styles.notice, { color: warning }]}>
            {attachmentNotice}
          </Text>
        ) : null}
        {attachments.length > 0 ? (
          <AttachmentChips attachments={attachments} onRemove={onRemoveAttachment} />
        ) : null}
      </ScrollView>
      <View style={[styles.composer, !isChoosing && styles.whole]}>{children}</View>
    </Animated.View>
  );
}

type ReplyPillProps = Pick<
  ThreadComposerDockProps,
  "replyTarget" | "replyAuthor" | "replyQuote" | "onDismissReply" | "threadTarget"
>;

function ReplyPill(props: ReplyPillProps) {
  const { replyTarget, replyAuthor, replyQuote, onDismissReply } = props;
  const { t } = useI18n();
  const { glassFill, glassStroke } = useMobileTokens();
  if (!replyTarget) return null;
  return (
    <GlassSurface
      style={styles.pill}
      fallbackStyle={[styles.box, { backgroundColor: glassFill, borderColor: glassStroke }]}
    >
      <ComposerReplyPreview
        author={replyAuthor}
        quote={replyQuote}
        text={previewMessageText(replyTarget, t)}
        attachment={replyAttachment(replyTarget.blocks)}
        threadTarget={props.threadTarget}
      />
      <ReplyDismissButton onPress={onDismissReply} />
    </GlassSurface>
  );
}

const styles = StyleSheet.create({
  dock: { flexShrink: 1 },
  above: { flexGrow: 0, flexShrink: 1, marginBottom: -8 },
  // The buttons can be pressed a little below their shape, which would else call for a scroll bar.
  reach: { paddingBottom: 8 },
  whole: { flexShrink: 0 },
  hidden: { display: "none" },
  untouchable: { pointerEvents: "none" },
  pill: {
    marginTop: 12,
    paddingHorizontal: 12,
    paddingVertical: 8,
    flexDirection: "row",
    alignItems: "center",
    gap: 8,
  },
  box: { borderRadius: 14, borderWidth: 1 },
  notice: { marginTop: 12, fontSize: 13 },
  composer: { flexShrink: 1, marginTop: 12 },
});
