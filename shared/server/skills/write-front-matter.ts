import { isRecord } from "#contract/record.ts";
import {
  type BlockHeader,
  decodeYamlBlockScalar,
  withoutTrailingLineFeeds,
} from "./block-scalar.ts";
import { parseYamlScalar } from "./read-front-matter.ts";

const wantsBlock = (text: string) => text.includes("\n") || text.includes(": ");

function oneLineText(text: string): string {
  const isPlain =
    !wantsBlock(text) &&
    !/^$|^["']|[#{}[\],&*?|>!%@`\r]/.test(text) &&
    parseYamlScalar(text) === text;
  return isPlain ? text : JSON.stringify(text);
}

const chompingSigns = { strip: "-", clip: "", keep: "+" };

/** Nothing for a text that a block would change: an indented one, or one with CR or blank lines. */
function literalBlock(text: string): string | undefined {
  const lineFeeds = text.length - withoutTrailingLineFeeds(text).length;
  const header: BlockHeader = {
    style: "literal",
    chomping: lineFeeds === 0 ? "strip" : lineFeeds === 1 ? "clip" : "keep",
  };
  const lines = (lineFeeds === 0 ? text : text.slice(0, -1)).split("\n").map((line) => `  ${line}`);
  if (text.includes("\r") || decodeYamlBlockScalar(lines, header) !== text) return undefined;
  return [`|${chompingSigns[header.chomping]}`, ...lines].join("\n");
}

/** The reader knows no exponents, which `String` writes for very large and very small numbers. */
function decimal(value: number): string {
  if (!String(value).includes("e")) return String(value);
  return value.toLocaleString("en", { useGrouping: false, maximumSignificantDigits: 21 });
}

/** The reader drops an empty text from a list in brackets, and keeps it in a list of lines. */
const fitsInBrackets = (item: unknown) =>
  typeof item === "number" || (typeof item === "string" && item !== "");

function oneLineValue(value: unknown): string {
  if (typeof value === "string") return oneLineText(value);
  if (typeof value === "number") return decimal(value);
  if (typeof value === "boolean") return String(value);
  if (Array.isArray(value) && value.every(fitsInBrackets)) {
    return `[${value.map((item) => JSON.stringify(String(item))).join(", ")}]`;
  }
  return JSON.stringify(typeof value === "bigint" ? String(value) : (value ?? null));
}

function oneLineEntry(key: string, value: unknown): string {
  return value == null ? `${key}:` : `${key}: ${oneLineValue(value)}`;
}

/** What lies one level down takes one line each, since the reader knows no deeper level. */
export function formatYamlLine(key: string, value: unknown): string {
  const nest = (lines: string[]) => [`${key}:`, ...lines].join("\n  ");
  if (Array.isArray(value) && !value.every(fitsInBrackets)) {
    return nest(value.map((item) => `- ${oneLineValue(item)}`));
  }
  if (isRecord(value)) return nest(Object.entries(value).map((entry) => oneLineEntry(...entry)));
  const block = typeof value === "string" && wantsBlock(value) ? literalBlock(value) : undefined;
  return block ? `${key}: ${block}` : oneLineEntry(key, value);
}
