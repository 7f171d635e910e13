/*
 * Draws inline markdown nodes as React Native elements, with text and images in blocks of their
 * own. The nodes pass through liftImages and splitAtImages, which turn the tree into a flat list
 * of text groups and nodes that stand alone. Each group becomes one Text with its marks nested
 * inside, coloured by the palette from the context. A link that holds an image goes to ImageLink,
 * which calls Prose again with the link's children, so the two recurse down the tree.
 */
import { type ReactNode, useContext } from "react";
import { type StyleProp, Text, type TextStyle } from "react-native";
import { oppositeText } from "#platform/look/opposite-text.ts";
import { ShownCode } from "./code/shown-code.tsx";
import { MarkdownRenderContext } from "./contexts.ts";
import { runsAgainstInterface } from "./direction.ts";
import { LinkedRemoteImage, MarkdownImage } from "./image.tsx";
import { remoteMarkdownImage } from "./images.ts";
import { sanitizeMarkdownUrl } from "./links/addresses.ts";
import { BlockLink, MarkdownLink } from "./links/link.tsx";
import { LongText } from "./long-text.tsx";
import { inShortRuns } from "./parse/budget.ts";
import { cellPlainText, type MarkdownNode } from "./parse/nodes.ts";
import { type MarkdownStyles, markdownStyles } from "./styles.ts";

interface ProseProps {
  nodes: MarkdownNode[];
  style: StyleProp<TextStyle>;
  cursor?: boolean | undefined;
  /** The address of the link around it all. */
  link?: string;
  headingLevel?: number | undefined;
}

/** A paragraph: text, and the images in it on lines of their own. */
export function Prose({ nodes, style, cursor, link, headingLevel }: ProseProps) {
  // Lifting has to come before splitting: splitAtImages looks only at the top level, so an image
  // still inside bold would end up in a text group, where drawInline has no case for it.
  const pieces = splitAtImages(nodes.flatMap(liftImages));
  return pieces.map((piece, index) => {
    if (Array.isArray(piece)) {
      // The cursor belongs behind the last piece, and only if that is text. After a closing image,
      // or with no nodes at all, none is drawn.
      const isLast = index === pieces.length - 1;
      return (
        <TextGroup
          key={index}
          nodes={piece}
          style={style}
          cursor={cursor && isLast}
          headingLevel={headingLevel}
        />
      );
    }
    switch (piece.type) {
      case "source":
        return <LongText key={index} text={piece.content} style={style} />;
      case "image":
        return <MarkdownImage key={index} node={piece} link={link} />;
      // What is left here is a link with an image somewhere inside; links of text alone stay in
      // their group.
      default:
        return <ImageLink key={index} node={piece} style={style} />;
    }
  });
}

/** An image, or a link around one, can't be part of a text: it stands between two lists of nodes. */
function splitAtImages(nodes: MarkdownNode[]): (MarkdownNode | MarkdownNode[])[] {
  const pieces: (MarkdownNode | MarkdownNode[])[] = [];
  let text: MarkdownNode[] = [];
  // Line breaks and spaces beside an image would show as empty lines, so they go. "See", break,
  // image, break, " there" becomes ["See"], image, ["there"].
  for (const node of nodes) {
    if (standsAlone(node)) {
      // With nothing but blanks in the group, findLastIndex gives -1 and the slice is empty; the
      // filter at the end drops it.
      pieces.push(text.slice(0, text.findLastIndex((each) => !isBlank(each)) + 1), node);
      text = [];
    } else if (text.length > 0 || pieces.length === 0) {
      // Blanks before the first image are kept here, and blanks between words always are.
      text.push(node);
    } else if (!isBlank(node)) {
      text.push({ ...node, content: node.content.trimStart() });
    }
  }
  return [...pieces, text].filter((piece) => !Array.isArray(piece) || piece.length > 0);
}

const standsAlone = (node: MarkdownNode) =>
  node.type === "image" || node.type === "source" || (node.type === "link" && hasImage(node));

/** Takes the images out of a mark such as bold, which goes on around the text between them. */
function liftImages(node: MarkdownNode): MarkdownNode[] {
  // A link around an image stays whole, since its address has to cover all that it holds.
  if (standsAlone(node) || !hasImage(node)) return [node];
  // Each stretch of text gets its own copy of the mark: bold around "a", an image and "b" becomes
  // bold "a", the image, bold "b". Nested marks are split from the inside out.
  return splitAtImages(node.children.flatMap(liftImages)).map((piece) =>
    Array.isArray(piece) ? { ...node, children: piece } : piece,
  );
}

const hasImage = (node: MarkdownNode): boolean =>
  node.type === "image" || node.children.some(hasImage);

const isBlank = ({ type, content }: MarkdownNode) =>
  type === "softbreak" || type === "hardbreak" || (type === "text" && content.trim() === "");

function ImageLink({ node, style }: { node: MarkdownNode; style: StyleProp<TextStyle> }) {
  const href = sanitizeMarkdownUrl(node.address);
  const content = <Prose nodes={node.children} style={style} link={node.address} />;
  // A refused address costs only the link: the text and images in it are still drawn.
  if (href === undefined) return content;
  // Blanks don't count, so an image with a line break beside it is still the link's sole content.
  // Any other child, or an image without a remote address, leads to BlockLink.
  const [image, ...others] = node.children.filter((child) => !isBlank(child));
  const remote = image?.type === "image" ? remoteMarkdownImage(image.address) : undefined;
  return image && remote && others.length === 0 ? (
    <LinkedRemoteImage href={href} image={remote} alt={cellPlainText(image)} title={image.title} />
  ) : (
    <BlockLink href={href}>{content}</BlockLink>
  );
}

function TextGroup({ nodes, style, cursor, headingLevel }: Omit<ProseProps, "link">) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  // Direction is judged on the words of the whole group, so one text never mixes two alignments.
  const isOpposite = runsAgainstInterface(nodes.map(cellPlainText).join(""));
  const heading: object | undefined =
    headingLevel !== undefined ? { role: "heading", "aria-level": headingLevel } : undefined;
  return (
    <Text {...heading} style={[style, isOpposite && oppositeText]}>
      {drawInline(nodes, styles)}
      {cursor ? (
        <Text aria-hidden style={styles.cursor}>
          {" ●"}
        </Text>
      ) : null}
    </Text>
  );
}

/** Everything that a line of text can hold, as pieces of one text. */
function drawInline(
  nodes: MarkdownNode[],
  styles: MarkdownStyles,
  insideLink = false,
): ReactNode[] {
  // A soft break is drawn as a new line just like a hard one. insideLink is handed on through
  // marks, so bold within italics within a link still knows of the link.
  return nodes.map((node, index) => {
    switch (node.type) {
      case "text":
        return inShortRuns(node.content);
      case "softbreak":
      case "hardbreak":
        return "\n";
      case "link":
        return (
          <MarkdownLink key={index} node={node}>
            {drawInline(node.children, styles, true)}
          </MarkdownLink>
        );
      case "code_inline":
        return (
          <ShownCode key={index} style={styles.code}>
            {node.content}
          </ShownCode>
        );
      default:
        return (
          <Text key={index} style={markStyle(node.type, styles, insideLink)}>
            {drawInline(node.children, styles, insideLink)}
          </Text>
        );
    }
  });
}

function markStyle(type: string, styles: MarkdownStyles, insideLink: boolean) {
  switch (type) {
    case "strong":
      // Bold in a link sets no colour, or it would cover the one inherited from the link.
      return insideLink ? styles.strongInLink : styles.strong;
    case "em":
      return styles.em;
    case "s":
      return styles.s;
    // A mark without a look of its own still shows its children, in the style around it.
    default:
      return undefined;
  }
}
