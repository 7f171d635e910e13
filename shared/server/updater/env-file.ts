const blank = String.raw`[^\S\r\n]`;
const quoted = ["'", '"', "`"].map((quote) => String.raw`${quote}(?:\\.|[^${quote}\\])*${quote}`);

/** It matches every key, so that a line inside another key's quoted value is never taken for one. */
const assignment = new RegExp(
  String.raw`(?<=^|\n)(\uFEFF?)${blank}*(?:export${blank}+)?([\w.-]+)${blank}*(?:=${blank}*|:${blank}+)` +
    String.raw`(?:${quoted.join("|")})?[^\r\n]*`,
  "gs",
);

/** Only values that need no quotes are written, so none can begin a line or expand a variable. */
function checkAssignment(key: string, value: string) {
  if (!/^[A-Z][A-Z0-9_]*$/.test(key)) throw new Error(`Refusing to write the env key ${key}.`);
  if (!/^[\w.:/@+-]{0,256}$/.test(value)) throw new Error(`Refusing to write the value of ${key}.`);
}

/** Sets keys in the text of an environment file, and keeps everything else but mixed line ends. */
export function upsertEnvAssignments(
  text: string,
  assignments: Readonly<Record<string, string>>,
): string {
  const values = new Map(Object.entries(assignments));
  for (const [key, value] of values) checkAssignment(key, value);
  const missing = new Map(values);
  const updated = text.replace(assignment, (whole, byteOrderMark: string, key: string) => {
    missing.delete(key);
    return values.has(key) ? `${byteOrderMark}${key}=${values.get(key)}` : whole;
  });
  const lines = updated.split(/\r?\n/);
  if (missing.size > 0) {
    while (lines.at(-1) === "") lines.pop();
    if (lines.length > 0) lines.push("");
    for (const [key, value] of missing) lines.push(`${key}=${value}`);
  }
  const lineBreak = text.includes("\r\n") ? "\r\n" : "\n";
  const result = lines.join(lineBreak);
  return result.endsWith(lineBreak) ? result : result + lineBreak;
}
