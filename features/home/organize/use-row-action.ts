import { router } from "expo-router";
import { useCallback } from "react";
import { useOpenRoute } from "#ui/frame/open-route.ts";
import type { InboxStore } from "../inbox/inbox-store.ts";
import type { ChatKind, InboxRowAction } from "../types.ts";
import type { ListedChat } from "./chat-changes.ts";
import { runRowAction } from "./run-row-action.ts";

export type RowAction = (kind: ChatKind, chat: ListedChat, action: InboxRowAction) => void;

/** The function stays the same. A chat that is archived while it is open beside the inbox closes. */
export function useRowAction(store: InboxStore): RowAction {
  const openRoute = useOpenRoute();
  return useCallback(
    (kind, chat, action) =>
      void runRowAction(store, kind, chat, action, () => {
        const open = openRoute()?.params;
        if (open?.[kind === "bot" ? "botId" : "groupId"] === chat.id) router.dismissTo("/");
      }),
    [store, openRoute],
  );
}
