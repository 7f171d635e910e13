/**
 * Tells key-value objects from null and arrays, for which `typeof` also says "object".
 */
export type JsonObject = Record<string, unknown>;

export function isRecord(value: unknown): value is JsonObject {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
