import { useState, useSyncExternalStore } from "react";
import { atRest, beforeExtraScript } from "#platform/runtime/at-rest.ts";
import { createListeners } from "#shared/state/listeners.ts";
import { canColor, hasTooManyLines } from "../parse/budget.ts";
import type { CodeToken } from "./code-colors.ts";
import { shownCode } from "./shown-code.tsx";

type Highlight = (code: string, language: string) => CodeToken[][];

/** Code that grows is coloured as a whole only after each of these steps. */
const STEP = 400;

/**
 * The lines of the code with their colours. Plain ones stand there until the highlighter is loaded.
 */
export function useCodeLines(code: string, language: string, isGrowing: boolean): CodeToken[][] {
  const highlight = useHighlight(language !== "" && canColor(code));
  const [color] = useState(codePainter);
  const shown = shownCode(code);
  if (hasTooManyLines(code)) return [[{ text: shown, kind: "plain" }]];
  return color(shown, language, isGrowing, highlight);
}

/** Keeps the lines that it gave before wherever nothing changed, which then aren't drawn again. */
function codePainter() {
  let done = { highlight: plain, code: "", lines: [] as CodeToken[][] };
  return (code: string, language: string, isGrowing: boolean, highlight: Highlight) => {
    const isKnown = highlight === done.highlight && code.startsWith(done.code);
    const rest = code.slice(done.code.length);
    if (isGrowing && isKnown && rest.length < STEP) {
      return [...done.lines, ...highlight(rest, language)];
    }
    const lines = keepLines(highlight(code, language), done.lines);
    done = {
      highlight,
      code: code.slice(0, code.lastIndexOf("\n") + 1),
      lines: lines.slice(0, -1),
    };
    return lines;
  };
}

/** The old lines wherever nothing changed, which then aren't drawn again. */
const keepLines = (lines: CodeToken[][], last: CodeToken[][]): CodeToken[][] =>
  lines.map((line, index) => {
    const old = last[index];
    const isSame =
      old?.length === line.length &&
      old.every(({ text, kind }, at) => text === line[at]?.text && kind === line[at].kind);
    return isSame ? old : line;
  });

const plain: Highlight = (code) =>
  code.split("\n").map((text) => (text === "" ? [] : [{ text, kind: "plain" }]));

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
      highlight(code, "js");
    }
    await atRest(0);
    loaded = highlight;
    loads.notify();
  } catch {
    loading = undefined; // The code stays plain until the next block asks again.
  }
}
