import { z } from "zod";
import { TOKEN_CHARACTERS } from "../checks.ts";
import { MODEL_HEADER_NAME_MAX_LENGTH, MODEL_HEADER_VALUE_MAX_LENGTH } from "../text-limits.ts";

/** Custom headers that a connection sends to an OpenAI-compatible server. */

export const MAX_MODEL_HEADERS = 8;
const invalid = "Invalid custom headers";

/** The connection itself sets these, or they would carry another credential. */
const reserved =
  /^(?:authorization|cookie|host|content-length|content-type|transfer-encoding|connection|keep-alive|upgrade|te|trailer|expect)$|^(?:proxy|sec)-/;

const folded = (name: string) => name.trim().toLowerCase();

export function allowedModelHeaderName(name: string): boolean {
  return !reserved.test(folded(name));
}

const HeaderName = z
  .string()
  .max(MODEL_HEADER_NAME_MAX_LENGTH)
  .regex(new RegExp(`^[ \\t]*${TOKEN_CHARACTERS}[ \\t]*$`))
  .refine(allowedModelHeaderName, invalid);

const HeaderValue = z
  .string()
  .max(MODEL_HEADER_VALUE_MAX_LENGTH)
  .regex(/^[ -~]+$/);

const areFewAndUnique = (names: string[]) =>
  names.length <= MAX_MODEL_HEADERS && new Set(names.map(folded)).size === names.length;

export const ModelHeadersSchema = z
  .record(HeaderName, HeaderValue, invalid)
  .refine((headers) => areFewAndUnique(Object.keys(headers)), invalid)
  .transform((headers) =>
    Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.trim(), value])),
  );
export type ModelHeaders = z.infer<typeof ModelHeadersSchema>;

/** The same headers as a form has them while they are typed. */
export const ModelHeaderRowsSchema = z
  .array(z.strictObject({ name: HeaderName, value: HeaderValue }))
  .refine((rows) => areFewAndUnique(rows.map((row) => row.name)), invalid);
export type ModelHeaderRows = z.infer<typeof ModelHeaderRowsSchema>;

/** Fails without saying which header is at fault: its value may be a secret. */
export function parseModelHeaders(value: unknown): ModelHeaders {
  const headers = ModelHeadersSchema.safeParse(value);
  if (!headers.success) throw new Error(invalid);
  return headers.data;
}

export function modelHeadersInput(rows: ModelHeaderRows | null): ModelHeaders | undefined {
  if (!rows) return undefined;
  const checked = ModelHeaderRowsSchema.safeParse(rows);
  if (!checked.success) throw new Error(invalid);
  return Object.fromEntries(checked.data.map(({ name, value }) => [name.trim(), value]));
}
