import type { KeptTexts } from "./kept-texts.ts";

/** Like findIndex, from a place on: starting over each time would make long texts slow. */
function findAfter<Item>(items: readonly Item[], after: number, isIt: (item: Item) => boolean) {
  for (let at = after + 1; at < items.length; at += 1) if (isIt(items[at]!)) return at;
  return -1;
}

function openingFence(line: string): string | undefined {
  const [, backticks, tildes] = /^ {0,3}(?:(`{3,})[^`]*|(~{3,})[^]*)$/.exec(line) ?? [];
  return backticks ?? tildes;
}

function protectFences(text: string, isCut: boolean, kept: KeptTexts): string {
  const lines = text.split("\n");
  const closing = lines.map((line) => /^ {0,3}(`{3,}|~{3,})\s*$/.exec(line)?.[1]);
  // What has not been closed once isn't looked for again, or many open fences would take for ever.
  const unclosed = new Map<string, number>();
  const written: string[] = [];
  for (let at = 0; at < lines.length; at += 1) {
    const fence = openingFence(lines[at]!);
    const character = fence?.charAt(0) ?? "";
    let end = -1;
    if (fence !== undefined && fence.length < (unclosed.get(character) ?? Infinity)) {
      end = findAfter(closing, at, (line) => line?.startsWith(fence) ?? false);
      if (end === -1) unclosed.set(character, fence.length);
    }
    if (end === -1 && fence !== undefined && isCut) end = lines.length;
    if (end === -1) {
      written.push(lines[at]!);
    } else {
      written.push(kept.keep(lines.slice(at + 1, end).join("\n")));
      at = end;
    }
  }
  return written.join("\n");
}

function protectSpans(text: string, kept: KeptTexts): string {
  const runs = [...text.matchAll(/`+/g)];
  const unclosed = new Set<number>();
  let written = "";
  let from = 0;
  for (let at = 0; at < runs.length; at += 1) {
    const { index, 0: run } = runs[at]!;
    if (unclosed.has(run.length)) continue;
    const end = findAfter(runs, at, (other) => other[0].length === run.length);
    if (end === -1) {
      unclosed.add(run.length);
      continue;
    }
    const close = runs[end]!.index;
    written += text.slice(from, index) + kept.keep(text.slice(index + run.length, close));
    from = close + run.length;
    at = end;
  }
  return written + text.slice(from);
}

/** Puts aside what stands in blocks and spans of code. A block that was cut off goes to the end. */
export function protectCode(text: string, isCut: boolean, kept: KeptTexts): string {
  return protectSpans(protectFences(text, isCut, kept), kept);
}

export function protectEscapes(text: string, kept: KeptTexts): string {
  return text.replace(/\\([!-/:-@[-`{-~])/g, (_, character: string) => kept.keep(character));
}
