import { useEffect, useState, useSyncExternalStore } from "react";
import { atRest, beforeExtraScript } from "#platform/runtime/at-rest.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { canColor, hasTooManyLines } from "../parse/budget.ts";
import type { CodeToken } from "./code-colors.ts";
import { codePainter, plain } from "./code-painter.ts";
import type { Highlight } from "./highlighter.ts";
import { shownCode } from "./shown-code.tsx";

const PAUSE_MS = 100;

/**
 * The lines of the code with their colours. Plain ones stand there until the highlighter is loaded and
 * has found the time.
 */
export function useCodeLines(code: string, language: string, isGrowing: boolean): CodeToken[][] {
  const highlight = useHighlight(language !== "" && canColor(code));
  const [paint] = useState(codePainter);
  const [attempt, setAttempt] = useState(0);
  const { lines, isDone } = hasTooManyLines(code)
    ? { lines: [[{ text: shownCode(code), kind: "plain" } as const]], isDone: true }
    : paint(code, language, isGrowing, highlight, attempt);
  useEffect(() => {
    if (isDone) return undefined;
    const timer = setTimeout(() => setAttempt(attempt + 1), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isDone, attempt]);
  return lines;
}

let loaded: Highlight | undefined;
let loading: Promise<void> | undefined;
const loads = createListeners();

const useHighlight = (isWanted: boolean): Highlight => {
  const current = () => (isWanted && loaded) || plain;
  return useSyncExternalStore(isWanted ? subscribe : ignore, current, current);
};

const ignore = () => () => {};

function subscribe(listener: () => void) {
  loading ??= load();
  return loads.subscribe(listener);
}

async function load() {
  try {
    await beforeExtraScript();
    const { highlight } = await import("./highlighter.ts");
    // Its first two uses set it up. In one piece with the colouring, that would be felt.
    for (const code of ["", "1"]) {
      await atRest(0);
      highlight(code, "js", Infinity);
    }
    await atRest(0);
    loaded = highlight;
    loads.notify();
  } catch {
    loading = undefined; // The code stays plain until the next block asks again.
  }
}
