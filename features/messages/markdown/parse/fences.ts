/** `info` is what follows the opening fence. */
export const isMermaidFence = (info = ""): boolean => /^\s*mermaid(\s|$)/i.test(info);

/** Closes a code fence that the text leaves open, so that more can be written after it. */
export function closeUnterminatedFence(text: string): string {
  let open = "";
  for (const line of text.split("\n")) {
    const [, fence = "", rest = ""] = /^ {0,3}(`{3,}|~{3,})(.*)$/.exec(line) ?? [];
    if (open === "") open = fence;
    else if (fence.startsWith(open) && rest.trim() === "") open = "";
  }
  return open === "" ? text : `${text}\n${open}`;
}
