import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";

const mention = /(?<![\p{L}\p{N}_-])@([\p{L}\p{N}][\p{L}\p{N}_-]*)/gu;

const mentionedIn = (text: string) =>
  Array.from(text.matchAll(mention), ([, name = ""]) => name.toLowerCase());

/** Whether the person has named something that is no bot: a routine or an app, which load later. */
export function namesUnknownMention(
  messages: readonly Pick<LoadedMessage, "role" | "blocks">[],
  bots: readonly { name: string }[],
): boolean {
  const names = bots.map(({ name }) => name.toLowerCase());
  const isUnknown = (mentioned: string) =>
    mentioned !== "everyone" && !names.some((name) => name.startsWith(mentioned));
  return messages
    .filter(({ role }) => role === "user")
    .flatMap(({ blocks }) => blocks)
    .some((block) => block.kind === "text" && mentionedIn(block.text).some(isUnknown));
}
