import { escapeAttribute } from "#shared/text/escape-attribute.ts";
import { parseJsonObject } from "#shared/text/json-object.ts";

/** The app doesn't carry the renderer: each server serves it. */
export const DIAGRAM_SCRIPT_PATH = "/api/v1/assets/mermaid.js";
export const MAX_DIAGRAM_HEIGHT = 10_000;

export type DiagramMessage = { type: "drawn"; height: number; words: string } | { type: "failed" };

export const diagramScriptUrl = (apiBase: string): string =>
  new URL(DIAGRAM_SCRIPT_PATH, apiBase).href;

/** An empty page that may load the renderer, and nothing else. */
export function diagramDocument(scriptUrl: string): string {
  const policy = [
    "default-src 'none'",
    `script-src ${scriptUrl}`,
    "style-src 'unsafe-inline'",
    "img-src data:",
    "base-uri 'none'",
    "form-action 'none'",
  ].join("; ");
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1">
<meta http-equiv="Content-Security-Policy" content="${escapeAttribute(policy)}">
<style>
html, body { margin: 0; padding: 0; background: transparent; overflow: hidden }
/* It scrolls, and not the page, so that its height includes a scrollbar that takes room. */
#diagram { overflow-x: auto; overflow-y: hidden; scrollbar-width: thin; scrollbar-color: #8888 transparent }
#diagram svg { display: block; margin: 0 auto; max-width: 100%; height: auto }
</style>
<script src="${escapeAttribute(scriptUrl)}"></script>
</head>
<body><div id="diagram"></div></body>
</html>`;
}

/** In a browser the script stands inside the page, where a "</script>" of the source would end it. */
const asScriptValue = (value: unknown) => JSON.stringify(value).replaceAll("<", "\\u003c");

/** Renders the source in the page, and answers with a `DiagramMessage` whenever its height changes. */
export function diagramBootScript(source: string, config: object): string {
  return `(async () => {
  const report = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));
  try {
    const source = ${asScriptValue(source)};
    mermaid.initialize(${asScriptValue(config)});
    if (!(await mermaid.parse(source, { suppressErrors: true }))) return report({ type: "failed" });
    const diagram = document.getElementById("diagram");
    // In a chat that another screen covers, no text has a size. It has one once the chat is seen again.
    if (diagram.clientWidth === 0)
      await new Promise((seen) => new ResizeObserver(seen).observe(diagram));
    diagram.innerHTML = (await mermaid.render("tv-mermaid", source)).svg;
    // A wide diagram scrolls sideways before its labels get too small to read.
    const svg = diagram.querySelector("svg");
    const width = svg.viewBox.baseVal?.width;
    if (width > 0) svg.style.minWidth = Math.ceil(width * 0.8) + "px";
    // A sequence shows its actors above and below.
    const texts = Array.from(svg.querySelectorAll("text"), (text) => text.textContent.trim());
    const words = [...new Set(texts)].filter(Boolean).join(", ");
    const measure = () =>
      report({ type: "drawn", height: Math.ceil(diagram.getBoundingClientRect().height), words });
    measure();
    if (window.ResizeObserver) new ResizeObserver(measure).observe(diagram);
  } catch {
    report({ type: "failed" });
  }
})();
true;`;
}

/** Nothing for what the boot script would never say. */
export function parseDiagramMessage(text: string): DiagramMessage | undefined {
  const message = parseJsonObject(text);
  if (!message) return undefined;
  const { type, height, words } = message;
  if (type === "failed") return { type };
  const hasHeight = typeof height === "number" && Number.isFinite(height) && height > 0;
  if (type !== "drawn" || !hasHeight) return undefined;
  if (height > MAX_DIAGRAM_HEIGHT) return { type: "failed" };
  return { type, height, words: typeof words === "string" ? words : "" };
}
