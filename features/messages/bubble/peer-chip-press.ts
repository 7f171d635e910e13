export interface PeerChipState {
  sent: boolean;
  replies: "expanded" | "collapsed" | undefined;
  threadBotId: string | undefined;
  peerBotId: string | undefined;
}

/** What a press on a peer's chip does: show and hide its replies, open its chat, or nothing. */
export function peerChipPress(chip: PeerChipState): "toggle" | "open" | undefined {
  const { sent, replies, threadBotId, peerBotId } = chip;
  if (!sent && replies) return "toggle";
  return threadBotId && peerBotId && threadBotId !== peerBotId ? "open" : undefined;
}
