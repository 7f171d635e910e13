import { isRecord, type JsonObject } from "#contract/record.ts";

/** The fields of something that came from outside, none when it is no record. */
export function asRecord(value: unknown): Readonly<JsonObject> {
  return isRecord(value) ? value : {};
}
