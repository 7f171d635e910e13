import { isRecord, type JsonObject } from "#contract/record.ts";

/** Nothing for a text that is anything else than one JSON object. */
export function parseJsonObject(text: string): JsonObject | undefined {
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
