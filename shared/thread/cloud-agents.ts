/*
 * Builds the card of a cloud agent from an event's payload and swaps it in wherever a message
 * already shows that agent. Web addresses that don't pass the check are dropped, and messages
 * without the agent keep their identity.
 */
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { mapChanged } from "./keep-identity.ts";
import type { EventPayload, LoadedMessage } from "./loaded-thread.ts";
import { optionalText, payloadText } from "./payload.ts";

/** The address, when it is a web address that holds no credentials. */
export function cloudAgentHttpsUrl(address?: string): string | undefined {
  // The constructor throws on an empty or relative address, which the catch turns into undefined.
  try {
    const { protocol, username, password } = new URL(address ?? "");
    return protocol === "https:" && username === "" && password === "" ? address : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Any other status, or none, makes the card say "running".
 */
const endings = ["finished", "failed", "cancelled", "expired"] as const;

export function cloudAgentBlockFromPayload(payload: EventPayload): MessageBlockOf<"cloud_agent"> {
  const branch = optionalText(payload, "branch");
  const prUrl = cloudAgentHttpsUrl(payloadText(payload, "prUrl"));
  const latestRunId = optionalText(payload, "latestRunId");
  return {
    kind: "cloud_agent",
    agentId: payloadText(payload, "agentId"),
    title: payload["title"] == null ? "Cloud agent" : payloadText(payload, "title"),
    status: endings.find((ending) => ending === payload["status"]) ?? "running",
    url: cloudAgentHttpsUrl(payloadText(payload, "url")) ?? "",
    ...(branch && { branch }),
    ...(prUrl && { prUrl }),
    ...(latestRunId && { latestRunId }),
  };
}

/** Renews an agent's card wherever it stands. */
export function updateCloudAgentMessages<Message extends LoadedMessage>(
  messages: Message[],
  payload: EventPayload,
): Message[] {
  const card = cloudAgentBlockFromPayload(payload);
  // Only replaces: an agent without a card in these messages doesn't get one.
  return mapChanged(messages, (message) => {
    const blocks = mapChanged(message.blocks, (block) =>
      block.kind === "cloud_agent" && block.agentId === card.agentId ? card : block,
    );
    // Handing back the same message tells mapChanged that nothing changed here.
    return blocks === message.blocks ? message : { ...message, blocks };
  });
}
