import { decodeYamlBlockScalar, parseBlockHeader } from "./block-scalar.ts";

export type Scalar = string | number | boolean;
export type FrontMatterValue = Scalar | Scalar[] | Record<string, Scalar>;
export type FrontMatter = Record<string, FrontMatterValue>;

const keyLine = /^([A-Za-z_][\w-]*):(.*)$/s;

/** A piece of a list ends at a comma, unless the whole piece stands in quotes. */
const listPiece = /(\s*(?:"(?:[^"\\]|\\.)*"|'(?:[^']|'')*')\s*|[^,]*)(?:,|$)/gs;

function unquoteDouble(text: string): string {
  try {
    return String(JSON.parse(text));
  } catch {
    return text.slice(1, -1);
  }
}

export function parseYamlScalar(written: string): Scalar {
  const text = written.trim();
  if (/^".*"$/s.test(text)) return unquoteDouble(text);
  if (/^'.*'$/s.test(text)) return text.slice(1, -1).replaceAll("''", "'");
  if (text === "true" || text === "false") return text === "true";
  return /^-?\d+(?:\.\d+)?$/.test(text) ? Number(text) : text;
}

function parseOneLineValue(text: string): FrontMatterValue {
  if (!text.startsWith("[") || !text.endsWith("]")) return parseYamlScalar(text);
  const pieces = [...text.slice(1, -1).matchAll(listPiece)];
  return pieces.map(([, piece = ""]) => parseYamlScalar(piece)).filter((item) => item !== "");
}

const isBlockLine = (line: string) => /^\s|^$/.test(line);
const isNestedLine = (line: string) => /^\s+(?:-\s|[A-Za-z_][\w-]*:)/.test(line);

/** Deeper levels are read flat, and the last line decides between a list and a mapping. */
function parseNested(lines: readonly string[]): FrontMatterValue {
  if (lines.length === 0) return "";
  const items: Scalar[] = [];
  const entries = new Map<string, Scalar>();
  let isList = false;
  for (const line of lines.map((indented) => indented.trimStart())) {
    const [, key, value = line.slice(1)] = keyLine.exec(line) ?? [];
    isList = key === undefined;
    if (key === undefined) items.push(parseYamlScalar(value));
    else entries.set(key, parseYamlScalar(value));
  }
  return isList ? items : Object.fromEntries(entries);
}

/**
 * Reads the part of YAML that skills are written in, and throws at anything else. A YAML library
 * would refuse many of them: "description: Use when: asked" is no valid YAML.
 */
export function parseSimpleYamlObject(text: string): FrontMatter {
  const lines = text.split(/\r?\n/);
  const values = new Map<string, FrontMatterValue>();
  let next = 0;

  function takeLines(belongs: (line: string) => boolean): string[] {
    const start = next;
    while (next < lines.length && belongs(lines[next] ?? "")) next += 1;
    return lines.slice(start, next);
  }

  function readValue(written: string): FrontMatterValue {
    const header = parseBlockHeader(written);
    if (header) return decodeYamlBlockScalar(takeLines(isBlockLine), header);
    return written ? parseOneLineValue(written) : parseNested(takeLines(isNestedLine));
  }

  while (next < lines.length) {
    const line = lines[next++] ?? "";
    if (/^\s*(?:#|$)/.test(line)) continue;
    if (/^\s/.test(line)) throw new Error("Unexpected indented frontmatter line without a key.");
    const [, key, written = ""] = keyLine.exec(line) ?? [];
    if (key === undefined) throw new Error(`Invalid frontmatter line: ${line}`);
    values.set(key, readValue(written.trim()));
  }
  // Object.fromEntries defines its fields, so a key "__proto__" can't set the prototype.
  return Object.fromEntries(values);
}
