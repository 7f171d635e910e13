/** Databases refuse zero characters and halves of a surrogate pair in JSON. */
export function sanitizeUtf16ForJson(text: string): string {
  return text.replaceAll("\0", "\uFFFD").replace(/\p{Surrogate}/gu, "\uFFFD");
}

function freeKey(key: string, taken: ReadonlySet<string>): string {
  let free = key;
  for (let count = 2; taken.has(free); count += 1) free = `${key}#${count}`;
  return free;
}

/** Not a date, bytes or the like, which the database's client writes in forms of their own. */
function isPlainRecord(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

/** A copy in which every text and every key can be stored. */
export function sanitizeJsonValue(value: unknown): unknown {
  if (typeof value === "string") return sanitizeUtf16ForJson(value);
  if (Array.isArray(value)) return value.map(sanitizeJsonValue);
  if (!isPlainRecord(value)) return value;
  const keys = new Set<string>();
  const entries = Object.entries(value).map(([key, field]) => {
    const free = freeKey(sanitizeUtf16ForJson(key), keys);
    keys.add(free);
    return [free, sanitizeJsonValue(field)] as const;
  });
  // Defines its fields, so that "__proto__" is one like any other.
  return Object.fromEntries(entries);
}
