/*
 * Builds the style sheets that markdown is drawn with and keeps one for each palette. Components
 * pass the palette from their context to markdownStyles; the first call goes through createStyles,
 * and later ones get the same sheet back from a map shared by the whole module. Colours come from
 * the palette and most text sizes from the type scale, so a change of theme needs a new palette
 * object.
 */
import { StyleSheet } from "react-native";
import { type DesignTokens, fontWeight, typeScale } from "#ui/theme/tokens.ts";

/**
 * Derived from the sheet itself, so a style added to or removed from createStyles changes the type
 * with it.
 */
export type MarkdownStyles = ReturnType<typeof createStyles>;

/**
 * The key is the palette object, not its contents. An equal copy gets a sheet of its own, and a
 * palette changed in place keeps its old colours. Weak keys let a sheet go together with its
 * palette.
 */
const sheets = new WeakMap<DesignTokens, MarkdownStyles>();

/** The look of all markdown, made once for each palette. */
export function markdownStyles(palette: DesignTokens): MarkdownStyles {
  const styles = sheets.get(palette) ?? createStyles(palette);
  // On a hit this stores the same sheet again, which changes nothing.
  sheets.set(palette, styles);
  return styles;
}

/** Takes the width that there is; what is wider inside scrolls by itself. */
export const fullWidth = { width: "100%", minWidth: 0, flexShrink: 1 } as const;

/**
 * Some entries are meant to lie over others where they are used: lastRow follows row to take its
 * border away, and strongInLink names no colour so that the link's shows through.
 */
function createStyles(palette: DesignTokens) {
  const { foreground, mutedForeground, faintForeground, border, input, secondary, link } = palette;
  const text = { ...typeScale.body, color: foreground };
  // Without a colour, as codeLine uses it unchanged; inline code and the fence's language add
  // theirs.
  const code = { fontFamily: "monospace", fontSize: typeScale.caption.fontSize };
  // "as const" keeps "hidden" a literal; as a plain string it wouldn't fit the style types.
  const frame = { borderRadius: 10, overflow: "hidden", backgroundColor: secondary } as const;
  const linkText = { color: link, textDecorationLine: "underline" } as const;
  // In each spread the later value wins, so order matters: fenceLanguage puts the footnote size
  // over the caption size of code, and number puts the body's line height over its own smaller
  // scale, to keep its line as high as the text beside it.
  return StyleSheet.create({
    body: { ...fullWidth, gap: 8 },
    text,
    quotedText: { ...typeScale.body, color: mutedForeground },
    h1: { ...typeScale.title, color: foreground },
    h2: { ...typeScale.headline, color: foreground },
    h3: { ...text, fontWeight: fontWeight.semibold },
    smallHeading: { ...typeScale.secondary, fontWeight: fontWeight.semibold, color: foreground },
    strong: { fontWeight: fontWeight.semibold, color: foreground },
    strongInLink: { fontWeight: fontWeight.semibold },
    em: { fontStyle: "italic" },
    s: { textDecorationLine: "line-through" },
    code: { ...code, color: foreground },
    cursor: { fontSize: 12, color: mutedForeground },
    link: linkText,
    /** On a line of its own, where it takes nothing from a text around it. */
    linkLine: { ...typeScale.body, ...linkText },
    websiteLink: { color: foreground, fontWeight: fontWeight.medium },
    websiteLinkLabel: { textDecorationLine: "underline", textDecorationColor: input },
    linkedImage: { width: "100%", alignItems: "flex-start", gap: 4 },
    quote: { gap: 8, borderColor: faintForeground },
    rule: { marginVertical: 8, height: StyleSheet.hairlineWidth, backgroundColor: border },
    number: {
      ...typeScale.secondary,
      lineHeight: typeScale.body.lineHeight,
      fontVariant: ["tabular-nums"],
      color: faintForeground,
    },
    fence: frame,
    fenceHeader: {
      paddingHorizontal: 12,
      paddingVertical: 6,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderColor: border,
    },
    fenceLanguage: { ...code, fontSize: typeScale.footnote.fontSize, color: foreground },
    fenceCode: { padding: 12 },
    codeLine: code,
    table: {
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: input,
      borderRadius: 10,
      overflow: "hidden",
    },
    row: { flexDirection: "row", borderBottomWidth: StyleSheet.hairlineWidth, borderColor: input },
    lastRow: { borderBottomWidth: 0 },
    cell: { paddingHorizontal: 8, paddingVertical: 5 },
    th: { ...typeScale.caption, fontWeight: fontWeight.medium, color: foreground },
    td: { ...typeScale.caption, color: mutedForeground },
    imagePlaceholder: {
      flexDirection: "row",
      alignItems: "center",
      alignSelf: "flex-start",
      gap: 6,
      minHeight: 32,
      maxWidth: "100%",
      paddingHorizontal: 10,
      borderRadius: 8,
      borderWidth: 1,
      borderColor: border,
      backgroundColor: palette.background,
    },
    imagePlaceholderIcon: {
      width: 14,
      height: 11,
      borderWidth: 1.5,
      borderRadius: 2,
      borderColor: mutedForeground,
    },
    imagePlaceholderAlt: { fontSize: 14, flexShrink: 1, color: foreground },
    imagePlaceholderHost: { fontSize: 13, flexShrink: 1, color: mutedForeground },
  });
}
