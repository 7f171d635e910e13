import { isRecord } from "#contract/record.ts";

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

function pairOf(record: object, field: string): NamePair | undefined {
  const pairs = identitySourceNames in record ? record[identitySourceNames] : undefined;
  const pair: NamePair | undefined = pairs instanceof Map ? pairs.get(field) : undefined;
  // When another value has been written there since, the stored name is no longer this field's.
  return pair !== undefined && pair.displayed === Reflect.get(record, field) ? pair : undefined;
}

/** The value that the server stored in a field, whatever is displayed there. */
export function identitySourceField(record: object, field: string): unknown {
  const pair = pairOf(record, field);
  return pair === undefined ? Reflect.get(record, field) : pair.source;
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

/** Names are texts before and after, so the value keeps its type. */
export function withOtherNames<Value>(value: Value, rewrite: (value: unknown) => unknown): Value {
  // oxlint-disable-next-line typescript/no-unsafe-type-assertion -- for the reason above
  return rewrite(value) as Value;
}

/** The value with all names as the server stored them, at any depth: for disk and for the server. */
export function identitySource<Value>(value: Value): Value {
  return withOtherNames(value, storedNames);
}

function namePair(previous: object, next: object, field: string): NamePair | undefined {
  const displayed: unknown = Reflect.get(next, field);
  if (typeof displayed !== "string" || !Object.hasOwn(previous, field)) return undefined;
  const kept = pairOf(previous, field);
  if (kept?.displayed === displayed) return kept;
  const source = identitySourceField(previous, field);
  const isName = typeof source === "string" || source === null || source === undefined;
  return isName && displayed !== Reflect.get(previous, field) ? { source, displayed } : undefined;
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
    const pair = namePair(previous, next, field);
    if (pair !== undefined) pairs.set(field, pair);
  }
  return pairs.size === 0 ? next : { ...next, [identitySourceNames]: pairs };
}
