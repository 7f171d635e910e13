/** One that isn't closed reaches to the end. */
const diagrams = /^(```+|~~~+) *mermaid\b[^]*?(?:^\1.*$|(?![^]))/gm;

/** Where a message stands as plain text, the name takes the place of the code that nobody sees in it. */
export const nameDiagrams = (markdown: string, name: string): string =>
  markdown.replace(diagrams, name);
