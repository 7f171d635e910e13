import type { Properties, RootContent } from "hast";
import { refractor } from "refractor";
import docker from "refractor/docker";
import toml from "refractor/toml";
import tsx from "refractor/tsx";
import { type CodeToken, type CodeTokenKind, tokenKinds } from "./code-colors.ts";

// The library itself brings the three dozen most common languages.
for (const language of [docker, toml, tsx]) refractor.register(language);
refractor.alias({ bash: ["zsh", "console"], json: ["json5", "jsonc"] });

/** The lines of the code. One in an unknown language stays plain. */
export function highlight(code: string, language: string): CodeToken[][] {
  const name = language.toLowerCase();
  const lines: CodeToken[][] = [[]];
  if (refractor.registered(name)) add(refractor.highlight(code, name).children, "plain");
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
