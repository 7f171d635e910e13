import { truncatePlainText } from "../../text/plain-text.ts";

const MAX_NAME_LENGTH = 80;

/** Where the count for a name stopped. Thousands of equal names would otherwise take minutes. */
const lastNumbers = new WeakMap<Set<string>, Map<string, number>>();

/**
 * The name, or else the first free one with "-2", "-3" and so on before its extension. `used` holds
 * names in lower case, and the answer is added to it.
 */
export function freeName(name: string, used: Set<string>, extension: string): string {
  const key = name.toLowerCase();
  const stem = key.endsWith(extension) ? name.slice(0, name.length - extension.length) : name;
  const numbers = lastNumbers.get(used) ?? new Map<string, number>();
  let number = numbers.get(key) ?? 1;
  let free = name;
  while (used.has(free.toLowerCase())) {
    number += 1;
    const tail = `-${number}${name.slice(stem.length)}`;
    free = truncatePlainText(stem, Math.max(1, MAX_NAME_LENGTH - tail.length)) + tail;
  }
  lastNumbers.set(used, numbers.set(key, number));
  used.add(free.toLowerCase());
  return free;
}
