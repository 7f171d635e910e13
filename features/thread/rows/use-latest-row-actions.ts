import { useLayoutEffect, useState } from "react";
import type { ThreadRowActions } from "../types.ts";

/**
 * One set of callbacks for all rows, which stays the same while the screen is open and always calls
 * what the screen gave last: no row is drawn again because the screen was.
 */
export function useLatestRowActions(actions: ThreadRowActions): ThreadRowActions {
  const [{ stable, take }] = useState(() => latestActions(actions));
  useLayoutEffect(() => take(actions));
  return stable;
}

function latestActions(latest: ThreadRowActions) {
  const stable: ThreadRowActions = {
    helperToggle: (...given) => latest.helperToggle(...given),
    reply: (...given) => latest.reply(...given),
    quote: (...given) => latest.quote(...given),
    select: (...given) => latest.select(...given),
    speak: (...given) => latest.speak(...given),
    react: (...given) => latest.react(...given),
    markUnread: (...given) => latest.markUnread(...given),
    answer: (...given) => latest.answer(...given),
    openBot: (...given) => latest.openBot(...given),
    openComputer: (...given) => latest.openComputer(...given),
    previewMarkdown: (...given) => latest.previewMarkdown(...given),
    previewImage: (...given) => latest.previewImage(...given),
    jump: (...given) => latest.jump(...given),
    dismissChoice: (...given) => latest.dismissChoice(...given),
    togglePeerReplies: (...given) => latest.togglePeerReplies(...given),
    openPeerChat: (...given) => latest.openPeerChat(...given),
    layout: (...given) => latest.layout(...given),
  };
  return {
    stable,
    take(actions: ThreadRowActions) {
      latest = actions;
    },
  };
}
