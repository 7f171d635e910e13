export const WAIT_PATTERNS = 10;

export interface WaitUnit {
  tone: "wood" | "hollow";
  /** From 1. */
  pattern: number;
}

/** Any pattern but the one before, each as likely as the others. */
export function nextWaitUnit(previous: number, random: () => number = Math.random): WaitUnit {
  const tone = random() < 0.5 ? "wood" : "hollow";
  const hasPrevious = previous >= 1 && previous <= WAIT_PATTERNS;
  const pattern = 1 + Math.floor(random() * (hasPrevious ? WAIT_PATTERNS - 1 : WAIT_PATTERNS));
  return { tone, pattern: hasPrevious && pattern >= previous ? pattern + 1 : pattern };
}
