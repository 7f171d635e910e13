/** Neither what is still being written nor what came from an outside channel takes a reaction. */
export function canReactToThreadMessage(message: {
  id: string;
  blocks: readonly { kind: string }[];
}): boolean {
  if (message.id.startsWith("progress:") || message.id.startsWith("subagent:")) return false;
  return !message.blocks.some((block) => block.kind === "channel_message");
}
