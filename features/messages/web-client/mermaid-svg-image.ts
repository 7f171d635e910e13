/**
 * Turns SVG text into an image source with a fixed size and alternative text, all read from the
 * markup by patterns, with the view box as the one source of the size.
 */
const entities: Record<string, string> = { amp: "&", lt: "<", gt: ">", quot: '"', "#39": "'" };

/** A rendered diagram as the source of an image, in its natural size. Nothing when it has none. */
export function mermaidSvgImage(svg: string) {
  const [tag = ""] = /<svg\b[^>]*>/i.exec(svg) ?? [];
  const [, viewBox = ""] = /\sviewBox=["']([^"']*)["']/i.exec(tag) ?? [];
  const [, , width = 0, height = 0] = viewBox
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  // The negated test also turns away NaN, which a malformed view box gives.
  if (!(width > 0 && height > 0)) return undefined;

  const sized = tag
    .replace(/\s(width|height)=("[^"]*"|'[^']*')/gi, "")
    .replace(/max-width:[^;"']*;?/i, "")
    .replace(/^<svg/i, `$& width="${width}" height="${height}"`);
  const [, title = ""] = /<title\b[^>]*>([^<]*)<\/title>/i.exec(svg) ?? [];
  const alt = title.replace(
    /&(amp|lt|gt|quot|#39);/g,
    (all, name: string) => entities[name] ?? all,
  );
  // The replacement is a function so that a "$" in the tag stays literal.
  return {
    src: `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg.replace(tag, () => sized))}`,
    width: Math.ceil(width),
    height: Math.ceil(height),
    alt: alt.trim() || "Diagram",
  };
}
