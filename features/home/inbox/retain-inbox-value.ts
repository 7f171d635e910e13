import { isRecord, type JsonObject } from "#contract/record.ts";

const idOf = (value: unknown) =>
  isRecord(value) && typeof value["id"] === "string" ? value["id"] : undefined;

/** What became of each answer. A poll mostly brings the last one again, and that may be long. */
const madeOf = new WeakMap<object, unknown>();

/**
 * `next`, made of the parts of `previous` that are the same: what hasn't changed keeps its identity,
 * so that nothing is drawn again for it.
 */
export function retainInboxValue<Value>(previous: unknown, next: Value): Value;
export function retainInboxValue(previous: unknown, next: unknown): unknown {
  if (typeof next !== "object" || next === null) return next;
  if (madeOf.has(next) && madeOf.get(next) === previous) return previous;
  const retained = retain(previous, next);
  madeOf.set(next, retained);
  return retained;
}

function retain(previous: unknown, next: unknown): unknown {
  if (previous === next) return previous;
  if (Array.isArray(previous) && Array.isArray(next)) return retainList(previous, next);
  return isRecord(previous) && isRecord(next) ? retainFields(previous, next) : next;
}

/** Records are known by their ids, everything else by its place. */
function retainList(previous: readonly unknown[], next: readonly unknown[]) {
  const byId = new Map(previous.map((item) => [idOf(item), item]));
  const retained = next.map((item, index) => {
    const id = idOf(item);
    return retain(id === undefined ? previous[index] : byId.get(id), item);
  });
  const isSame =
    previous.length === next.length && retained.every((item, index) => item === previous[index]);
  return isSame ? previous : retained;
}

/** Runs for every chat at every poll, so a record that hasn't changed allocates next to nothing. */
function retainFields(previous: JsonObject, next: JsonObject): JsonObject {
  const keys = Object.keys(next);
  let isSame = Object.keys(previous).length === keys.length;
  let retained = next;
  for (const key of keys) {
    const value = retain(previous[key], next[key]);
    isSame &&= value === previous[key] && Object.hasOwn(previous, key);
    // The copy of `next` takes the names along that the server stored in it.
    if (value !== next[key]) retained = { ...retained, [key]: value };
  }
  return isSame ? previous : retained;
}
