const interruption = new Error("The time is over");

let end = Infinity;

/**
 * Gives nothing when the work isn't done by then. It can be interrupted only at its searches for
 * patterns that went through `makeInterruptible`: some take minutes for a few kilobytes.
 */
export function workUntil<Result>(until: number, work: () => Result): Result | undefined {
  end = until;
  try {
    return work();
  } catch (failure) {
    if (failure !== interruption) throw failure;
    return undefined;
  } finally {
    end = Infinity;
  }
}

/** For all patterns in these grammars, also those in grammars inside others. */
export function makeInterruptible(grammars: object) {
  const seen = new Set<unknown>();
  function visit(part: unknown) {
    if (typeof part !== "object" || part === null || seen.has(part)) return;
    seen.add(part);
    if (!(part instanceof RegExp)) Object.values(part).forEach(visit);
    else if (!Object.hasOwn(part, "exec")) {
      Object.defineProperties(part, {
        exec: { value: interruptibleSearch(part) },
        global: { value: true }, // or the highlighter would put a copy in its place
      });
    }
  }
  visit(grammars);
}

/** Finds the same as the pattern itself, but stops at the end of each line to look at the time. */
function interruptibleSearch(pattern: RegExp) {
  const flags = `${pattern.flags.replace("g", "")}g`;
  let stopping: RegExp | undefined; // Most patterns are never used.
  return (text: string): RegExpExecArray | null => {
    stopping ??= new RegExp(`(?:${pattern.source})|(\\n)`, flags);
    stopping.lastIndex = pattern.lastIndex;
    for (;;) {
      if (performance.now() > end) throw interruption;
      const match = stopping.exec(text);
      if (match?.at(-1) === undefined) return match;
    }
  };
}
