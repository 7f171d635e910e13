import { isRecord, type JsonObject } from "./json-object.ts";

/** What the server stored in a field, and the text that stands there for people to read. */
interface NamePair {
  source: string | null | undefined;
  displayed: string;
}

/**
 * A displayed record carries its stored names under this symbol: `{ ...record }` takes them along,
 * while JSON and the record's list of fields leave them out.
 */
const identitySourceNames = Symbol("identitySourceNames");

interface Displayed extends JsonObject {
  [identitySourceNames]?: ReadonlyMap<string, NamePair>;
}

function pairOf(record: Displayed, field: string): NamePair | undefined {
  const pair = record[identitySourceNames]?.get(field);
  // Someone has written another value there since: the stored name is no longer this field's.
  return pair?.displayed === record[field] ? pair : undefined;
}

/** The value that the server stored in a field, whatever is displayed there. */
export function identitySourceField(record: object, field: string): unknown {
  const displayed = record as Displayed;
  const pair = pairOf(displayed, field);
  return pair === undefined ? displayed[field] : pair.source;
}

/** Maps a list, which stays the same list when all its elements do. */
export function mapUnlessSame(list: readonly unknown[], map: (element: unknown) => unknown) {
  const mapped = list.map(map);
  return mapped.every((element, index) => element === list[index]) ? list : mapped;
}

function storedNames(value: unknown): unknown {
  if (Array.isArray(value)) return mapUnlessSame(value, storedNames);
  if (!isRecord(value)) return value;
  let stored = value;
  for (const field of Object.keys(value)) {
    const source = storedNames(identitySourceField(value, field));
    if (source === value[field]) continue;
    if (stored === value) stored = { ...value };
    stored[field] = source;
  }
  return stored;
}

/** The value with all names as the server stored them, at any depth: for disk and for the server. */
export function identitySource<Value>(value: Value): Value {
  return storedNames(value) as Value;
}

function namePair(previous: Displayed, next: Displayed, field: string): NamePair | undefined {
  const kept = pairOf(previous, field);
  const displayed = next[field];
  if (kept?.displayed === displayed) return kept;
  if (!Object.hasOwn(previous, field) || typeof displayed !== "string") return undefined;
  const source = identitySourceField(previous, field);
  const isName = typeof source === "string" || source == null;
  return isName && displayed !== previous[field] ? { source, displayed } : undefined;
}

/** Lets a changed copy of a record remember the names that the server stored in it. */
export function preserveIdentitySource<Next extends object>(
  previous: object,
  next: Next,
  fields: readonly string[] = Object.keys(next),
): Next {
  if (next === previous) return next;
  const pairs = new Map<string, NamePair>();
  for (const field of fields) {
    const pair = namePair(previous as Displayed, next as Displayed, field);
    if (pair !== undefined) pairs.set(field, pair);
  }
  return pairs.size === 0 ? next : { ...next, [identitySourceNames]: pairs };
}
