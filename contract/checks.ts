import { z } from "zod";

/** An ISO-8601 date-time that ends in "Z". */
export const UtcDateTime = z.iso.datetime();

/** Most limits count UTF-16 code units; those that count characters use this. */
export function codePointLength(text: string): number {
  return Array.from(text).length;
}

/** A part of a record that must not refuse the whole: when it is invalid, it is as if absent. */
export function absentWhenInvalid<Schema extends z.ZodType>(schema: Schema) {
  return schema.optional().catch(undefined);
}
