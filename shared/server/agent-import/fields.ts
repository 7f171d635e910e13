import { isRecord, type JsonObject } from "#contract/record.ts";

/* Files of other programs are read leniently: a field of the wrong type counts as absent. */

export const recordOf = (value: unknown): JsonObject => (isRecord(value) ? value : {});

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export const textOf = (value: unknown) => (typeof value === "string" ? value : undefined);

export function fieldAt(value: unknown, ...path: string[]): unknown {
  return path.reduce((parent, key) => recordOf(parent)[key], value);
}

export function mapFields(value: unknown, change: (field: unknown) => unknown): JsonObject {
  const entries = Object.entries(recordOf(value));
  return Object.fromEntries(entries.map(([name, field]) => [name, change(field)]));
}
