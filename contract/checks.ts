import { z } from "zod";

/** An ISO-8601 date-time that ends in "Z". */
export const UtcDateTime = z.iso.datetime();

/** The characters of an HTTP token, such as a header's name, as part of a pattern. */
export const TOKEN_CHARACTERS = "[A-Za-z0-9!#$%&'*+.^_`|~-]+";
export const HTTP_TOKEN = new RegExp(`^${TOKEN_CHARACTERS}$`);

/** Most limits count UTF-16 code units; those that count characters use this. */
export function codePointLength(text: string): number {
  return Array.from(text).length;
}

/**
 * A part of a record that must not refuse the whole. An invalid one becomes `undefined`, and the
 * record's `overwrite` leaves it out.
 */
export function absentWhenInvalid<Schema extends z.ZodType>(schema: Schema) {
  return schema.optional().catch(undefined);
}
