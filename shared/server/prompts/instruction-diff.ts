const marked = (mark: string, text: string) => `${mark} ${text.replaceAll("\n", `\n${mark} `)}`;

/** Shows a bot how its instructions changed: all old lines, then all new ones. */
export function instructionUpdateDiff(before: string, after: string, heading: string): string {
  return `${heading}\n\n${marked("-", before)}\n${marked("+", after)}`;
}
