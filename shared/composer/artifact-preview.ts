/** The page may run its own scripts, but reaches nothing outside of itself. */
export const SANDBOXED_ARTIFACT_CSP =
  "default-src 'none'; script-src 'unsafe-inline'; style-src 'unsafe-inline'; img-src data:; font-src data:; form-action 'none'; base-uri 'none'";

const policy = `<meta http-equiv="Content-Security-Policy" content="${SANDBOXED_ARTIFACT_CSP}">`;

/** The policy has to come first: it doesn't hold for what stands above it. */
export function withSandboxedArtifactCsp(html: string): string {
  const [doctype] = /^\s*<!doctype\s+html\s*>/i.exec(html) ?? [];
  return doctype === undefined
    ? `<!DOCTYPE html>${policy}${html}`
    : `${doctype}${policy}${html.slice(doctype.length)}`;
}
