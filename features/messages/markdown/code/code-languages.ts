/*
 * Keeps the grammars that code can be coloured with and registers them with refractor on demand.
 * Markup, CSS and JavaScript are registered at load, the others when `registerLanguage` is first
 * asked for them. After each registration the whole grammar table goes through
 * `makeInterruptible`, so no grammar is used without it.
 */
import arduino from "refractor/arduino";
import bash from "refractor/bash";
import basic from "refractor/basic";
import c from "refractor/c";
import clike from "refractor/clike";
import { refractor } from "refractor/core";
import cpp from "refractor/cpp";
import csharp from "refractor/csharp";
import css from "refractor/css";
import diff from "refractor/diff";
import docker from "refractor/docker";
import go from "refractor/go";
import ini from "refractor/ini";
import java from "refractor/java";
import javascript from "refractor/javascript";
import json from "refractor/json";
import jsx from "refractor/jsx";
import kotlin from "refractor/kotlin";
import less from "refractor/less";
import lua from "refractor/lua";
import makefile from "refractor/makefile";
import markdown from "refractor/markdown";
import markup from "refractor/markup";
import objectivec from "refractor/objectivec";
import perl from "refractor/perl";
import php from "refractor/php";
import powershell from "refractor/powershell";
import python from "refractor/python";
import r from "refractor/r";
import regex from "refractor/regex";
import ruby from "refractor/ruby";
import rust from "refractor/rust";
import sass from "refractor/sass";
import scss from "refractor/scss";
import sql from "refractor/sql";
import swift from "refractor/swift";
import toml from "refractor/toml";
import tsx from "refractor/tsx";
import typescript from "refractor/typescript";
import vbnet from "refractor/vbnet";
import yaml from "refractor/yaml";
import { makeInterruptible } from "./interruptible.ts";

/**
 * Being listed makes a language available, not registered. One that is missing here counts as
 * unknown, even if refractor has a grammar for it.
 */
const languages = [
  arduino,
  bash,
  basic,
  c,
  clike,
  cpp,
  csharp,
  css,
  diff,
  docker,
  go,
  ini,
  java,
  javascript,
  json,
  jsx,
  kotlin,
  less,
  lua,
  makefile,
  markdown,
  markup,
  objectivec,
  perl,
  php,
  powershell,
  python,
  r,
  regex,
  ruby,
  rust,
  sass,
  scss,
  sql,
  swift,
  toml,
  tsx,
  typescript,
  vbnet,
  yaml,
];

/**
 * Names that people write after a fence, looked up before the list. Each value has to be a name or
 * alias of a listed language, or the lookup finds nothing.
 */
const ownAliases = new Map([
  ["zsh", "bash"],
  ["console", "bash"],
  ["json5", "json"],
  ["jsonc", "json"],
  ["mjs", "javascript"],
  ["cjs", "javascript"],
  ["mts", "typescript"],
  ["cts", "typescript"],
  ["ps1", "powershell"],
  ["patch", "diff"],
]);

// Styles and scripts inside HTML get their colours only if these are registered in this order.
for (const language of [markup, css, javascript]) refractor.register(language);
// Has to come after the loop, since it works on the grammars registered so far.
makeInterruptible(refractor.languages);

/**
 * Registers a language when it is first asked for, since all of them at once would stall the page.
 * Gives the highlighter's name for it, or nothing for an unknown one.
 */
export function registerLanguage(asked: string): string | undefined {
  // "jsonc" becomes "json", while "ts" passes through and is found among TypeScript's own aliases.
  // The comparison is exact, so case matters.
  const name = ownAliases.get(asked) ?? asked;
  const language = languages.find(({ displayName, aliases }) =>
    [displayName, ...aliases].includes(name),
  );
  // One registration can bring in others, as TSX does with JSX and TypeScript. That is why the
  // whole table is passed on, including grammars that have been through it before.
  if (language && !refractor.registered(language.displayName)) {
    refractor.register(language);
    makeInterruptible(refractor.languages);
  }
  return language?.displayName;
}
