/*
 * Builds what can be done with a message, in groups for the menu and as one flat list for a screen
 * reader. Both draw on the same two builders, one for what changes the chat and one for what uses
 * the text, so a condition changed in a builder counts for both. The builders make their items
 * first and then pick from them by the state of the row. Until an item is pressed, neither the
 * row's actions nor the clipboard is called.
 */
import {
  blockText,
  copyableMobileMessageText,
  selectableMobileMessageText,
} from "#client/thread/message-text.ts";
import { canReactToThreadMessage } from "#contract/messages/reactable.ts";
import { MESSAGE_REACTIONS } from "#contract/reactions.ts";
import { markdownCodeBlocks } from "#features/messages/markdown/parse/parser.ts";
import { quotableMessageSegments } from "#features/messages/presentation/quotable-text.ts";
import { spokenText } from "#features/voice/reading/spoken-text.ts";
import type { Translate } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { isDurableMessage, isLiveReply } from "#shared/thread/live-messages.ts";
import { canMarkMessageUnread } from "#shared/thread/transcript.ts";
import type { MessageMenu, MessageMenuItem } from "#ui/overlays/message-menu.ts";
import { selectableTextFromMarkdown } from "../selection/selectable-text.ts";
import type { MessageRowModel } from "../types.ts";

/** What decides about the actions of a message. */
export type ActionRow = Pick<
  MessageRowModel,
  "message" | "actions" | "readOnly" | "onCall" | "markedUnread"
>;

/**
 * The icon is optional here because two entries of the flat list, for reacting and for copying
 * code, have none.
 */
export interface MessageAction extends Omit<MessageMenuItem, "icon"> {
  icon?: MessageMenuItem["icon"];
}

/**
 * The menu, the flat list and the double tap of the row all ask this, so they agree on who may
 * react.
 */
export const canReact = ({ message, readOnly }: Pick<ActionRow, "message" | "readOnly">) =>
  !readOnly && canReactToThreadMessage(message);

/** Made when somebody asks for it: to find out what can be quoted takes time. */
export function messageMenu(
  row: ActionRow,
  anchor: MessageMenu["anchor"],
  t: Translate,
): MessageMenu {
  return {
    anchor,
    reactions: canReact(row) ? reactionsTo(row) : [],
    groups: [chatActions(row, t), textActions(row, t)],
  };
}

export const reactionsTo = ({ message, actions }: ActionRow) =>
  MESSAGE_REACTIONS.map((emoji) => ({
    emoji,
    // A press waits for nothing, so what the action returns is dropped on purpose.
    onPress: () => void actions.react(message, emoji),
  }));

/** What changes the chat, and so isn't there in one that can only be read. */
function chatActions(
  { message, actions, readOnly, markedUnread }: ActionRow,
  t: Translate,
): MessageMenuItem[] {
  // An empty group, not a missing one: the text actions stay the second group of the menu.
  if (readOnly) return [];
  const reply: MessageMenuItem = {
    name: "reply",
    text: t("Reply"),
    icon: "arrow-undo-outline",
    onPress: () => actions.reply(message),
  };
  const unread: MessageMenuItem = {
    name: "unread",
    text: t("Mark as unread"),
    icon: "mail-unread-outline",
    onPress: () => actions.markUnread(message),
  };
  const quote: MessageMenuItem = {
    name: "quote",
    text: t("Quote"),
    icon: "chatbox-ellipses-outline",
    onPress: () => actions.quote(message),
  };
  const canMarkUnread = !markedUnread && canMarkMessageUnread(message);
  // The order saves work: a reply that still grows is ruled out before its blocks are searched for
  // something to quote.
  const canQuote =
    !isLiveReply(message) && quotableMessageSegments(message.role, message.blocks).length > 0;
  // The server knows no message by the id of one that is still streaming.
  const canReply = isDurableMessage(message);
  return [
    ...(canReply ? [reply] : []),
    ...(canMarkUnread ? [unread] : []),
    ...(canQuote ? [quote] : []),
  ];
}

function textActions({ message, actions, onCall }: ActionRow, t: Translate): MessageMenuItem[] {
  // Read at once, since it decides whether there is anything to select. The text to copy is a
  // different one and is only worked out at the press.
  const written = selectableMobileMessageText(message);
  const copy: MessageMenuItem = {
    name: "copy",
    text: t("Copy"),
    icon: "copy-outline",
    onPress: () => copyIfAny(copyableMobileMessageText(message)),
  };
  const select: MessageMenuItem = {
    name: "select",
    text: t("Select text"),
    icon: "text-outline",
    // The user's own text is selected as it was written, while any other is taken for Markdown and
    // turned into plain text first.
    onPress: () =>
      actions.select(message.role === "user" ? written : selectableTextFromMarkdown(written)),
  };
  const speak: MessageMenuItem = {
    name: "speak",
    text: t("Speak message"),
    icon: "volume-high-outline",
    onPress: () => actions.speak(message),
  };
  // The spoken text comes last because it has to be worked out; during a call or for a user's
  // message that never happens.
  const canSpeak = !onCall && message.role === "bot" && spokenText(message) !== "";
  // Copy is offered even for a file alone, and copyIfAny then leaves the clipboard as it is when
  // the text is empty. Selecting needs more than white space.
  return [copy, ...(written.trim() === "" ? [] : [select]), ...(canSpeak ? [speak] : [])];
}

function copyIfAny(text: string) {
  if (text !== "") void copyText(text);
}

/** All of it in one list, as a screen reader offers it. */
export function accessibleActions(
  row: ActionRow,
  chooseReaction: () => void,
  t: Translate,
): MessageAction[] {
  const react = { name: "react", text: t("React"), onPress: chooseReaction };
  const code = onlyCodeBlock(row.message);
  const copyCode = { name: "copyCode", text: t("Copy code"), onPress: () => copyIfAny(code ?? "") };
  // Reversing turns copy, select, speak into speak, select, copy. It makes a new array, and code
  // comes last, only where there is exactly one block.
  return [
    ...chatActions(row, t),
    ...(canReact(row) ? [react] : []),
    ...textActions(row, t).toReversed(),
    ...(code === undefined ? [] : [copyCode]),
  ];
}

/** Not of a reply that still grows: its text would be parsed again with every piece. */
function onlyCodeBlock(message: ActionRow["message"]): string | undefined {
  if (message.role === "user" || isLiveReply(message)) return undefined;
  const blocks = markdownCodeBlocks(blockText(message));
  // With two blocks it would be open which one is meant. A single empty block gives an empty
  // string, which differs from undefined, so the entry shows but copies nothing.
  return blocks.length === 1 ? blocks[0] : undefined;
}
