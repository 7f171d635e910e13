/*
 * Builds the props that open a message's menu: a long press, and named accessibility actions as
 * well while an accessibility service is in use. Both are made from the same facts about the
 * message. The whole result is memoized, so it keeps its identity until one of its inputs changes.
 */
import { useMemo } from "react";
import type { MessageActionProps } from "#features/messages/types.ts";
import { useI18n } from "#i18n/t.ts";
import { useAccessibilityServices } from "#platform/input/use-accessibility-services.ts";
import { presentMessageActionSheet } from "#ui/overlays/action-sheet.ts";
import { presentMessageMenu } from "#ui/overlays/message-menu.ts";
import { useResolvedAppearance } from "#ui/theme/appearance.ts";
import { accessibleActions, type ActionRow, messageMenu, reactionsTo } from "./message-actions.ts";

type OpenMenu = NonNullable<MessageActionProps["onLongPress"]>;

/** The message menu, and the same for screen readers. */
export function useMessageActions(
  row: ActionRow,
  ref: MessageActionProps["ref"],
): MessageActionProps & { onLongPress: OpenMenu } {
  const { message, actions, readOnly, onCall, markedUnread } = row;
  const { t } = useI18n();
  const colorScheme = useResolvedAppearance();
  const isListed = useAccessibilityServices();

  return useMemo(() => {
    // Rebuilt from single fields, so that the memo hangs on these and not on row, which may be a
    // new object on each render.
    const facts = { message, actions, readOnly, onCall, markedUnread };
    const onLongPress: OpenMenu = ({ nativeEvent: { pageX, pageY } }) =>
      presentMessageMenu(messageMenu(facts, { x: pageX, y: pageY }, t));
    // Without such a service neither the list of actions nor ref is handed out.
    if (!isListed) return { onLongPress };

    const listed = accessibleActions(
      facts,
      () =>
        presentMessageActionSheet({
          actions: reactionsTo(facts).map(({ emoji, onPress }) => ({ text: emoji, onPress })),
          cancel: t("Cancel"),
          more: t("More"),
          colorScheme,
        }),
      t,
    );
    return {
      ref,
      onLongPress,
      accessibilityActions: listed.map(({ name, text }) => ({ name, label: text })),
      // The event brings back just the name, so the action is looked up by it; an unknown name
      // does nothing.
      onAccessibilityAction: ({ nativeEvent: { actionName } }) =>
        listed.find(({ name }) => name === actionName)?.onPress(),
    };
  }, [message, actions, readOnly, onCall, markedUnread, colorScheme, isListed, ref, t]);
}
