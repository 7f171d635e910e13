/*
 * Lays out the row that bots, groups and runs share: an avatar, a title with an optional tag, the
 * time, an unread dot and one line of preview. The caller passes finished texts. Whether the pane
 * is narrow and which chat is open come from contexts instead, so those changes reach the row
 * without new props. The press handlers and accessibility texts go to the button in one piece.
 */
import { type ReactNode, useContext } from "react";
import { Pressable, Text, useWindowDimensions, View } from "react-native";
import { contextMenu } from "#platform/input/context-menu.ts";
import { selfContained } from "#platform/lists/self-contained.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { stacksAtTextScale } from "#ui/controls/text-scale.tsx";
import { useMobileTokens, useThemedStyles } from "#ui/theme/appearance.ts";
import { createHomeStyles } from "../styles.ts";
import { chatElementId, CompactRowsContext, openChatState, useIsOpenChat } from "./row-contexts.ts";

export interface ConversationRowProps {
  /** Of the bot or group, so that the row can show that its chat is open. */
  chatId?: string | undefined;
  title: string;
  preview: string;
  time: string;
  avatar: ReactNode;
  tag?: string | undefined;
  /**
   * Shown by a dot that is hidden from screen readers and by the look of the preview, so the
   * caller has to put it into the accessibility label as well.
   */
  unread: boolean;
  onPress: () => void;
  onLongPress?: (() => void) | undefined;
  /**
   * Stands for the whole content of the button when it is read aloud.
   */
  accessibilityLabel: string;
  accessibilityHint?: string | undefined;
  /** Makes the preview what a browser reads in place of a hint. */
  previewId?: string;
}

/**
 * What isn't picked out here lands in `press` and is spread onto the Pressable, so a new prop
 * meant for the row alone must be added to this list. Props written after the spread win over it.
 * A long press handler also serves as the context menu, and without one no menu is attached.
 */
export function ConversationRow({
  chatId,
  title,
  preview,
  time,
  avatar,
  tag,
  unread,
  previewId,
  ...press
}: ConversationRowProps) {
  const styles = useThemedStyles(createHomeStyles);
  const { foreground } = useMobileTokens();
  const isCompact = useContext(CompactRowsContext);
  // Without a chat id this is false even when no chat is open, so the rows of runs, which pass
  // none, are never marked as selected.
  const isOpen = useIsOpenChat(chatId);
  return (
    <Pressable
      id={chatId && chatElementId(chatId)}
      accessibilityRole="button"
      {...press}
      {...{ "aria-describedby": previewId }}
      {...(press.onLongPress && contextMenu(press.onLongPress))}
      {...openChatState(isOpen)}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
      style={[
        styles.row,
        isCompact && styles.compactRow,
        isOpen && styles.rowSelected,
        pressShape,
        selfContained,
      ]}
    >
      {avatar}
      <View style={styles.rowBody}>
        <View style={styles.rowTop}>
          <RowTitle title={title} tag={isCompact ? undefined : tag} />
          {time || unread ? (
            <View style={styles.rowMeta}>
              {time ? <Text style={styles.time}>{time}</Text> : null}
              {unread ? <View aria-hidden style={styles.unreadDot} /> : null}
            </View>
          ) : null}
        </View>
        <Text
          id={previewId}
          numberOfLines={1}
          style={[styles.preview, unread && styles.unreadPreview]}
        >
          {preview}
        </Text>
      </View>
    </Pressable>
  );
}

/** The width that a name keeps, in points. */
const NAME_ROOM = 64;

/** One line, until the texts are so large that the tag has to stand below the name. */
function RowTitle({ title, tag }: Pick<ConversationRowProps, "title" | "tag">) {
  const styles = useThemedStyles(createHomeStyles);
  // The name's basis grows with the text: 64 points at a scale of 1, 96 at 1.5. The same scale
  // decides whether the tag moves below.
  const { fontScale } = useWindowDimensions();
  const isStacked = stacksAtTextScale(fontScale);
  return (
    <View
      style={[
        styles.titleRow,
        { flexBasis: NAME_ROOM * fontScale },
        isStacked && styles.titleRowWrapped,
      ]}
    >
      <Text numberOfLines={1} style={styles.name}>
        {title}
      </Text>
      {tag ? (
        <View style={[styles.tag, isStacked && styles.tagBelow]}>
          <Text numberOfLines={1} style={styles.tagLabel}>
            {tag}
          </Text>
        </View>
      ) : null}
    </View>
  );
}
