/*
 * Turns stored messages into the plain text of a model's prompt and history, builds the block for
 * an artifact, and finds the message that started a run. For history, each block goes through one
 * switch, which words it on the spot, hands it to a helper or falls back to the block's own text.
 * An empty string means that a block has nothing to say, and the join leaves it out. Nothing here
 * keeps state between calls.
 */
import type { Artifact } from "#contract/messages/artifacts.ts";
import { isAttachmentImageMimeType } from "#contract/messages/attachments.ts";
import type { MessageBlock, MessageBlockOf } from "#contract/messages/blocks.ts";
import type { ThreadMessage } from "#contract/messages/message.ts";

export function messageBlockForArtifact({
  id: artifactId,
  name,
  mimeType,
  size,
}: Pick<Artifact, "id" | "name" | "mimeType" | "size">): MessageBlockOf<"image" | "file"> {
  // Only a file block keeps the size, which fileText prints later.
  return isAttachmentImageMimeType(mimeType)
    ? { kind: "image", artifactId, mimeType, name }
    : { kind: "file", artifactId, mimeType, name, size };
}

/** A message as a model reads it. Images reach it as such, other files by name. */
export function promptTextForAttachments(
  text: string | null | undefined,
  attachments: readonly Pick<Artifact, "name" | "mimeType" | "size">[],
): string {
  const files = attachments
    .filter(({ mimeType }) => !isAttachmentImageMimeType(mimeType))
    .map(
      ({ name, mimeType, size }) =>
        `User attached file ${JSON.stringify(name)} (${mimeType}, ${size} bytes).`,
    );
  // Blank text is dropped along with null. The fallback therefore stands in whenever there is
  // neither text nor a file that isn't an image, even with no attachments at all.
  const pieces = [text?.trim(), ...files].filter(Boolean);
  return pieces.join("\n\n") || "See attached files.";
}

/** What a bot remembers of a message. */
export function blocksToAgentHistoryText(blocks: readonly MessageBlock[]): string {
  return blocks.map(blockText).filter(Boolean).join("\n");
}

function blockText(block: MessageBlock): string {
  switch (block.kind) {
    case "steps":
      // The single steps are not remembered, only what they led to.
      return block.conclusion ?? "";
    case "chart":
      return `[chart: ${block.name}]`;
    case "image":
      return `[image: ${block.name}]`;
    case "file":
      return fileText(block);
    case "bot_message_received":
      return `[from ${block.fromBotName}] ${block.text}`;
    case "bot_message_sent":
      return `[to ${block.toBotName}] ${block.text}`;
    case "handoff":
      return `[handoff ${block.fromBotId} -> ${block.toBotId}] ${block.text}`;
    case "ask":
      return askText(block);
    case "call_request":
      return callText(block);
    case "app_connect":
    case "background_task":
    case "card":
    case "channel_message":
    case "child_bot":
    case "choice":
    case "cloud_agent":
    case "computer":
    case "connect":
    case "import_setup":
    case "mcp_approval":
    case "meta":
    case "progress":
    case "skill_draft":
    case "subagent":
    case "text":
    case "voice_call":
      break;
  }
  // The kinds that merely break above end here. One without a text of its own gives "" and
  // vanishes from the history.
  return "text" in block && typeof block.text === "string" ? block.text : "";
}

function fileText({ name, mimeType, size, canvas }: MessageBlockOf<"file">): string {
  // A canvas is remembered by title and version, not by file name, type and size.
  if (!canvas) return `[file: ${name} (${mimeType}, ${size} bytes)]`;
  const summary = canvas.summary ? ` — ${canvas.summary}` : "";
  return `[canvas: ${canvas.title}${summary} (v${canvas.version})]`;
}

/** The answer to a request for a secret is the secret. */
function askText({ text, status, input, answer, actions }: MessageBlockOf<"ask">): string {
  if (status !== "answered" || input === "secret" || !answer) return text;
  // An answer may be the id of an action: "yes" becomes "Yes, please". One that matches no id is
  // shown as it was given.
  const label = actions?.find(({ id }) => id === answer)?.label ?? answer;
  return `${text}\nAnswer: ${label}`;
}

const callOutcomes = {
  ringing: "still ringing",
  answered: "the user answered",
  declined: "the user declined it",
  missed: "the user did not answer",
};

function callText({ reason, status, opening }: MessageBlockOf<"call_request">): string {
  const call = `[you called the user about: ${reason}; ${callOutcomes[status]}]`;
  // The opening is added only once the user has answered; in the other states the bot reads the
  // outcome alone.
  return status === "answered" ? `${call}\n${opening}` : call;
}

const triggersOfUsers = new Set(["user", "messaging", "reaction"]);

/** The message with which the user started the run. */
export function userTurnMessageForRun<Message extends Pick<ThreadMessage, "id" | "role" | "runId">>(
  trigger: string,
  runId: string,
  messages: readonly Message[],
  messageId?: string | null,
): Message | undefined {
  if (!triggersOfUsers.has(trigger)) return undefined;
  // A given messageId replaces the match by run: if no user message has it, the result is
  // undefined, even when one belongs to the run. An empty id counts as none.
  return messages.find(
    (message) =>
      message.role === "user" && (messageId ? message.id === messageId : message.runId === runId),
  );
}
