import { besideAddress } from "../text/beside-address.ts";

const codeLanguages = new Map(
  Object.entries({
    TypeScript: ["ts", "tsx"],
    JavaScript: ["js", "jsx"],
    Python: ["py"],
    shell: ["sh", "bash", "zsh"],
    JSON: ["json"],
    YAML: ["yml", "yaml"],
    SQL: ["sql"],
    Rust: ["rs"],
    Go: ["go"],
    Swift: ["swift"],
    diff: ["diff"],
  }).flatMap(([name, keys]) => keys.map((key) => [key, name] as const)),
);

/**
 * Turns chat markdown into plain text for a speech engine; empty when nothing is left to say.
 * The order of the rewrites counts. Their repeats are bounded, since a search for a closing mark
 * that never comes would else read the rest of the text again from every opening mark.
 */
export function speakable(markdown: string): string {
  const prose = withoutInlineMarks(withoutLineMarks(withoutEmbeds(markdown)));
  const text = asRunningText(withoutSymbols(shortenPaths(prose)));
  return /[\p{L}\p{N}]/u.test(text) ? text : "";
}

/** Code blocks, images and addresses are named, not read. */
const withoutEmbeds = (text: string) =>
  text
    .replace(/```([^`\n]+)```/g, "`$1`")
    .replace(/```([^\n]{0,200})\n[^]*?(?:```|$)/g, (_, info: string) => codeBlockPhrase(info))
    .replace(/~~~([^\n]{0,200})\n[^]*?(?:~~~|$)/g, (_, info: string) => codeBlockPhrase(info))
    .replace(/!\[([^[\]]*)\]\([^)]{0,2000}\)/g, (_, alt: string) =>
      alt ? `. (image: ${alt}) ` : ". (an image) ",
    )
    .replace(/\[([^[\]]+)\]\([^)]{0,2000}\)/g, "$1")
    .replace(/<https?:\/\/[^\s<>]+>/g, " a link ")
    .replace(bareAddress, " a link ");

const bareAddress = new RegExp(`\\bhttps?://(?:(?!${besideAddress.source})\\S)+`, "g");

function codeBlockPhrase(info: string): string {
  const [word = ""] = info.trim().split(/\s/, 1);
  const language = codeLanguages.get(word.replace(/[^a-z0-9+#]/gi, "").toLowerCase());
  return language ? `. (a ${language} code block) ` : ". (a code block) ";
}

const withoutLineMarks = (text: string) =>
  text
    .replace(/^[ \t:-]*\|[ \t|:-]*$/gm, "")
    .replace(/^[ \t]*\|(.*)\|[ \t]*$/gm, (_, row: string) => tableCells(row).join(", "))
    .replace(/`([^`\n]+)`/g, (_, code: string) => (code.length <= 40 ? code : " that snippet "))
    .replace(/^ {0,3}#{1,6}[ \t]+(\S.*)$/gm, (_, title: string) => asSentence(title.trim()))
    .replace(/^[ \t]*[-*+][ \t]+/gm, "")
    .replace(/^[ \t]*\d+[.)][ \t]+/gm, "")
    .replace(/^[ \t]*>[ \t]?/gm, "")
    .replace(/^[ \t]*(?:[-*_][ \t]*){3,}$/gm, "");

const tableCells = (row: string) =>
  row
    .split("|")
    .map((cell) => cell.trim())
    .filter(Boolean);

const asSentence = (title: string) => (/[.!?:;]$/.test(title) ? title : `${title}.`);

const withoutInlineMarks = (text: string) =>
  text
    .replace(/(\*\*|__)(.{1,1000}?)\1/g, "$2")
    .replace(/([*_])(\S(?:.{0,500}?\S)??)\1/g, "$2")
    .replace(/~~(.{1,1000}?)~~/g, "$1")
    .replace(/\[[ xX]\][ \t]*/g, "");

/** Leaves of each file path the file's name. */
export const shortenPaths = (text: string): string =>
  text.replace(/[\w.@/-]+/g, (word) =>
    word.length <= 300 && word.includes("/")
      ? word.replace(/(?:[\w.@-]+\/)+([\w.-]+\.\w{1,6})/g, "$1")
      : word,
  );

/** Emoji, dingbats, arrows, and the selectors that choose how they are drawn. */
const withoutSymbols = (text: string) =>
  text.replace(
    /[\u{1F000}-\u{1FAFF}\u2600-\u27BF\u2190-\u21FF\u2B00-\u2BFF]|[\uFE00-\uFE0F]/gu,
    "",
  );

const asRunningText = (text: string) =>
  text
    .replace(/\n+/g, ". ")
    .replace(/\s+/g, " ")
    .replace(/ ([.,!?;:])/g, "$1")
    .replace(/\.{2,} ?/g, ". ")
    .replaceAll(",.", ".")
    .trim();
