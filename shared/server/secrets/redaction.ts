import type { ToolCallRef } from "#contract/messages/tool-refs.ts";
import { toolCallRef } from "../../tools/tool-calls.ts";

const MARKER = "[redacted]";

/** From a position up to, not including, another. */
export type TextRange = readonly [start: number, end: number];

/** The secrets, and the longer lines of those that have several: text may come back re-wrapped. */
export function protectedValues(secrets: readonly string[]): string[] {
  const values = secrets.flatMap((secret) => {
    const lines = /[\r\n]/.test(secret) ? secret.split(/[\r\n]+/) : [];
    const telling = lines.map((line) => line.trim()).filter((line) => /^\S{16,}$/.test(line));
    return [secret, ...telling];
  });
  return [...new Set(values)].filter(Boolean);
}

function occurrences(text: string, values: readonly string[]): TextRange[] {
  const found: TextRange[] = [];
  for (const value of values) {
    let at = text.indexOf(value);
    while (at !== -1) {
      found.push([at, at + value.length]);
      at = text.indexOf(value, at + 1);
    }
  }
  found.sort(([one], [other]) => one - other);
  return found;
}

/** Overlapping finds are one range; where one only begins at another's end they stay two. */
export function valueRanges(text: string, values: readonly string[]): TextRange[] {
  const ranges: TextRange[] = [];
  for (const [start, end] of occurrences(text, values)) {
    const last = ranges.at(-1);
    if (last && start < last[1]) ranges[ranges.length - 1] = [last[0], Math.max(last[1], end)];
    else ranges.push([start, end]);
  }
  return ranges;
}

export function redactedRanges(text: string, secrets: readonly string[]): TextRange[] {
  return valueRanges(text, protectedValues(secrets));
}

export function redactSecrets(text: string, secrets: readonly string[]): string {
  return redactSecretsAfter("", text, secrets);
}

/** The text is redacted as the continuation of one that was already sent. */
export function redactSecretsAfter(sent: string, text: string, secrets: readonly string[]): string {
  const whole = sent + text;
  let redacted = "";
  let position = sent.length;
  for (const [start, end] of redactedRanges(whole, secrets)) {
    if (end <= sent.length) continue;
    redacted += whole.slice(position, Math.max(start, position)) + MARKER;
    position = end;
  }
  return redacted + whole.slice(position);
}

export function redactToolCallRef(
  tool: ToolCallRef | undefined,
  secrets: readonly string[],
): ToolCallRef | undefined {
  const isClean = (text: string) => redactedRanges(text, secrets).length === 0;
  if (!tool || !isClean(tool.name)) return undefined;
  return toolCallRef(tool.name, {
    actions: tool.actions?.filter(isClean),
    detail: tool.detail === undefined ? undefined : redactSecrets(tool.detail, secrets),
  });
}

function holdsValue(value: unknown, values: readonly string[]): boolean {
  if (typeof value !== "object" || value === null) {
    const text = String(value);
    return values.some((secret) => text.includes(secret));
  }
  if (Array.isArray(value)) return value.some((item) => holdsValue(item, values));
  return Object.entries(value).some((entry) => holdsValue(entry, values));
}

/** Whether a secret stands anywhere in what would be written as JSON, keys and numbers included. */
export function containsSecret(value: unknown, secrets: readonly string[]): boolean {
  const values = protectedValues(secrets);
  if (values.length === 0) return false;
  try {
    const written = JSON.stringify(value) as string | undefined;
    return written !== undefined && holdsValue(JSON.parse(written), values);
  } catch {
    return false;
  }
}
