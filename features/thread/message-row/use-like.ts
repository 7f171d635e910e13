import { useCallback, useRef, useState } from "react";
import type { MessageRowModel } from "../types.ts";

const LIKE = "👍";

/** The like of a double tap, which shows before the server has it. It never takes a like away. */
export function useLike({
  message,
  actions,
  messageReactions,
}: Pick<MessageRowModel, "message" | "actions" | "messageReactions">) {
  const isLiked = messageReactions?.has(LIKE) ?? false;
  const [isPending, setPending] = useState(false);
  const isSending = useRef(false);
  if (isLiked && isPending) setPending(false); // The server's own takes its place.

  const like = useCallback(() => {
    if (isLiked || isPending || isSending.current) return;
    isSending.current = true;
    setPending(true);

    function settle(isAccepted: boolean) {
      isSending.current = false;
      if (!isAccepted) setPending(false); // The screen has told why.
    }
    actions.react(message, LIKE).then(settle, () => settle(false));
  }, [actions, message, isLiked, isPending]);

  return { like, isPending };
}
