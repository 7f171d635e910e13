import type { MessageBlock } from "#contract/messages/blocks.ts";
import type { MessageRole } from "#contract/messages/message.ts";
import type { ToolCallRef } from "#contract/messages/tool-refs.ts";
import { isRecord } from "#contract/record.ts";
import type { EventPayload } from "./loaded-thread.ts";
import { readableBlocks } from "./readable-message.ts";

/** A field of an event as text, empty when it is absent or no plain value. */
export function payloadText(payload: EventPayload | undefined, field: string): string {
  const value = payload?.[field];
  if (typeof value === "string") return value;
  return typeof value === "number" || typeof value === "boolean" ? String(value) : "";
}

/** A field that counts as absent when it is empty. */
export function optionalText(payload: EventPayload | undefined, field: string): string | undefined {
  return payloadText(payload, field) || undefined;
}

/** Their kinds aren't checked: a newer server may send some that this code doesn't know. */
export function payloadBlocks({ blocks }: EventPayload): MessageBlock[] {
  return Array.isArray(blocks) ? readableBlocks(blocks) : [];
}

export function payloadRole({ role }: EventPayload): MessageRole {
  return role === "user" || role === "system" ? role : "bot";
}

const isShortText = (value: unknown) => typeof value === "string" && value.length <= 200;

/** As the contract's schema, which would bring the schema library into the thread's first frame. */
export function isToolCallRef(value: unknown): value is ToolCallRef {
  if (!isRecord(value) || !isShortText(value["name"])) return false;
  const { actions, detail } = value;
  const validActions =
    actions === undefined ||
    (Array.isArray(actions) && actions.length <= 5 && actions.every(isShortText));
  return validActions && (detail === undefined || isShortText(detail));
}
