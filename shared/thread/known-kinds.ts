import type { MessageBlock } from "#contract/messages/blocks.ts";

/** What a client asks about a kind of block, apart from what its card looks like. */
interface KnownKind {
  /**
   * In the message's bubble or in place of it, on a card below it, on a card of its own between the
   * bubbles, or not at all.
   */
  drawn: "bubble" | "below" | "between" | "nowhere";
  /** "row": as wide as a bubble may be. "list": as wide as the list, centred. Else as what it holds. */
  width?: "row" | "list";
  /**
   * What it is to the person. "content" is what someone says or hands over, and "news" what is told of
   * it. An "offer" may be answered. With a "request" the bot waits until the person has acted on the
   * card, and with a "handover" until they have at its computer.
   */
  purpose: "content" | "news" | "offer" | "request" | "handover";
  /** "Copy" and "Select text" take its text. */
  isWritten?: true;
}

/** Newer servers send kinds that this client doesn't know. A new kind that it does goes in here. */
export const knownKinds = {
  text: { drawn: "bubble", purpose: "content", isWritten: true },
  image: { drawn: "bubble", purpose: "content" },
  file: { drawn: "bubble", purpose: "content" },
  chart: { drawn: "bubble", purpose: "content" },
  card: { drawn: "bubble", purpose: "news" },
  meta: { drawn: "bubble", purpose: "news" },
  progress: { drawn: "bubble", purpose: "news", isWritten: true },
  steps: { drawn: "nowhere", purpose: "news" },
  voice_call: { drawn: "bubble", purpose: "news" },
  call_request: { drawn: "bubble", purpose: "news" },
  skill_draft: { drawn: "bubble", purpose: "news" },
  connect: { drawn: "bubble", purpose: "news" },
  import_setup: { drawn: "nowhere", purpose: "news" },

  ask: { drawn: "bubble", purpose: "request", isWritten: true },
  choice: { drawn: "below", purpose: "offer" },
  computer: { drawn: "below", purpose: "handover" },
  app_connect: { drawn: "below", width: "row", purpose: "request" },
  // Its card stands below the bubble, too, but the bubble takes the block along as an empty text.
  mcp_approval: { drawn: "bubble", purpose: "request" },

  subagent: { drawn: "between", purpose: "news" },
  child_bot: { drawn: "between", purpose: "news" },
  background_task: { drawn: "between", purpose: "news" },
  cloud_agent: { drawn: "between", purpose: "news" },

  handoff: { drawn: "bubble", width: "list", purpose: "news" },
  channel_message: { drawn: "bubble", width: "list", purpose: "news", isWritten: true },
  bot_message_sent: { drawn: "bubble", width: "list", purpose: "news" },
  bot_message_received: { drawn: "bubble", width: "list", purpose: "news" },
} as const satisfies Record<MessageBlock["kind"], KnownKind>;

type KnownKinds = typeof knownKinds;

/** `KindDrawn<"between">` is "subagent" and its like. */
export type KindDrawn<Place extends KnownKind["drawn"]> = {
  [Kind in keyof KnownKinds]: KnownKinds[Kind]["drawn"] extends Place ? Kind : never;
}[keyof KnownKinds];

export function knownKind({ kind }: MessageBlock): KnownKind | undefined {
  return Object.hasOwn(knownKinds, kind) ? knownKinds[kind] : undefined;
}
