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
  /** What someone says or hands over, as against what is told of it. A double tap likes it. */
  isContent?: true;
  /** Until the person has acted, on the card itself or at the bot's computer, the bot waits. */
  needsPerson?: "here" | "at the computer";
}

/** Newer servers send kinds that this client doesn't know. A new kind that it does goes in here. */
export const knownKinds = {
  text: { drawn: "bubble", isContent: true },
  image: { drawn: "bubble", isContent: true },
  file: { drawn: "bubble", isContent: true },
  chart: { drawn: "bubble", isContent: true },
  card: { drawn: "bubble" },
  meta: { drawn: "bubble" },
  progress: { drawn: "bubble" },
  steps: { drawn: "nowhere" },
  voice_call: { drawn: "bubble" },
  call_request: { drawn: "bubble" },
  skill_draft: { drawn: "bubble" },
  connect: { drawn: "bubble" },
  import_setup: { drawn: "nowhere" },

  ask: { drawn: "bubble", needsPerson: "here" },
  choice: { drawn: "below" },
  computer: { drawn: "below", needsPerson: "at the computer" },
  app_connect: { drawn: "below", width: "row", needsPerson: "here" },
  // Its card stands below the bubble, too, but the bubble takes the block along as an empty text.
  mcp_approval: { drawn: "bubble", needsPerson: "here" },

  subagent: { drawn: "between" },
  child_bot: { drawn: "between" },
  background_task: { drawn: "between" },
  cloud_agent: { drawn: "between" },

  handoff: { drawn: "bubble", width: "list" },
  channel_message: { drawn: "bubble", width: "list" },
  bot_message_sent: { drawn: "bubble", width: "list" },
  bot_message_received: { drawn: "bubble", width: "list" },
} as const satisfies Record<MessageBlock["kind"], KnownKind>;

type KnownKinds = typeof knownKinds;

/** `KindDrawn<"between">` is "subagent" and its like. */
export type KindDrawn<Place extends KnownKind["drawn"]> = {
  [Kind in keyof KnownKinds]: KnownKinds[Kind]["drawn"] extends Place ? Kind : never;
}[keyof KnownKinds];

export function knownKind({ kind }: MessageBlock): KnownKind | undefined {
  return Object.hasOwn(knownKinds, kind) ? knownKinds[kind] : undefined;
}
