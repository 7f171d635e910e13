import { isRecord } from "#contract/record.ts";

/**
 * Compares plain data. What is null says no more than what is absent. What has kept its identity
 * isn't looked into, so for a streamed piece of a reply this is one walk along the messages.
 */
export function isSameData(one: unknown, other: unknown): boolean {
  if (one === other || (one == null && other == null)) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((item, at) => isSameData(item, other[at]));
  }
  if (!isRecord(one) || !isRecord(other)) return false;
  return (
    Object.keys(one).every((field) => isSameData(one[field], other[field])) &&
    Object.keys(other).every((field) => Object.hasOwn(one, field) || other[field] == null)
  );
}
