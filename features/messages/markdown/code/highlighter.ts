/*
 * Turns code into lines of coloured tokens, or gives `undefined` when the time runs out. The
 * nested tree from refractor is walked in reading order, each element handing its colour down to
 * the text inside it. Both inner functions append to the same `lines`, so the order of the walk is
 * the order of the code.
 */
import type { Properties, RootContent } from "hast";
import { refractor } from "refractor/core";
import { type CodeToken, type CodeTokenKind, tokenKinds } from "./code-colors.ts";
import { registerLanguage } from "./code-languages.ts";
import { workUntil } from "./interruptible.ts";

export type Highlight = (
  code: string,
  language: string,
  until: number,
) => CodeToken[][] | undefined;

/** The lines of the code, or nothing if they take longer. One in an unknown language stays plain. */
export const highlight: Highlight = (code, language, until) =>
  workUntil(until, () => linesOf(code, language));

function linesOf(code: string, language: string): CodeToken[][] {
  const name = registerLanguage(language.toLowerCase());
  // There is a line from the start, so empty code gives one line without tokens.
  const lines: CodeToken[][] = [[]];
  if (name) add(refractor.highlight(code, name).children, "plain");
  else addText(code, "plain");
  return lines;

  /** The innermost name that has a colour counts. */
  function add(nodes: RootContent[], outer: CodeTokenKind) {
    for (const node of nodes) {
      if (node.type === "text") addText(node.value, outer);
      else if (node.type === "element") add(node.children, kindOf(node.properties) ?? outer);
    }
  }

  function addText(text: string, kind: CodeTokenKind) {
    // A token over several lines is split: a comment `a\nb` ends one line with `a` and starts the
    // next with `b`, both as comments.
    for (const [index, part] of text.split("\n").entries()) {
      if (index > 0) lines.push([]);
      if (part !== "") lines.at(-1)?.push({ text: part, kind });
    }
  }
}

function kindOf({ className }: Properties): CodeTokenKind | undefined {
  const names = Array.isArray(className) ? className.map(String) : [];
  return names.map((name) => tokenKinds[name]).find((kind) => kind !== undefined);
}
