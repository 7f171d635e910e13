function nameValue(name: string): string {
  const isPlain =
    /^[A-Za-z0-9][\w .-]*$/.test(name) &&
    !name.endsWith(" ") &&
    !/^(?:true|false|null|yes|no|on|off|\d+(?:\.\d+)?)$/i.test(name);
  return isPlain ? name : JSON.stringify(name);
}

/** Changes the name and no other byte, so comments and nested metadata survive. */
export function renameSkillMd(text: string, name: string): string {
  const [, opening, frontMatter] = /^(\uFEFF?---\r?\n)(.*?)\r?\n---/s.exec(text) ?? [];
  if (opening === undefined || frontMatter === undefined) return text;
  // Of several name lines the reader takes the last.
  const line = [...frontMatter.matchAll(/(?<=^|\n)(name[ \t]*:)([^\r\n]*)/g)].at(-1);
  if (!line) return text;
  const [whole, key = "", value = ""] = line;
  const after = frontMatter.slice(line.index + whole.length);
  const isBlock = /^[ \t]*[|>]/.test(value);
  const rest = isBlock ? after.replace(/^(?:\r?\n(?:[ \t][^\r\n]*|(?=\r?\n|$)))*/, "") : after;
  const before = opening + frontMatter.slice(0, line.index);
  const closing = text.slice(opening.length + frontMatter.length);
  return `${before}${key} ${nameValue(name)}${rest}${closing}`;
}
