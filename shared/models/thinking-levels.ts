import type { ThinkingLevel } from "#contract/bots/bot.ts";

/** Every level but "off", the lowest first. */
export const COMPATIBLE_THINKING_LEVELS: readonly ThinkingLevel[] = [
  "minimal",
  "low",
  "medium",
  "high",
  "xhigh",
  "max",
];

/**
 * The nearest level that a model supports, a higher one before a lower one. Null is the model's own
 * default. A model that declares no levels takes any.
 */
export function clampCatalogThinkingLevel(
  level: ThinkingLevel | null | undefined,
  supported: readonly ThinkingLevel[] | undefined,
): ThinkingLevel | null {
  if (!level || level === "off") return null;
  if (!supported || supported.includes(level)) return level;
  const place = COMPATIBLE_THINKING_LEVELS.indexOf(level);
  if (place === -1) return null;
  const isSupported = (each: ThinkingLevel) => supported.includes(each);
  return (
    COMPATIBLE_THINKING_LEVELS.slice(place).find(isSupported) ??
    COMPATIBLE_THINKING_LEVELS.findLast(isSupported) ??
    null
  );
}
