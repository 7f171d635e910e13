/*
 * Turns parsed markdown nodes into views, one component for each kind of block. Quotes and list
 * items hold blocks of their own, so they call back into `Blocks` and the tree is walked by
 * recursion. The writing cursor is handed down that path to the last child at each level, and so
 * ends up in one place. Palette and quoting come from contexts instead of props.
 */
import { memo, useContext } from "react";
import { StyleSheet, View } from "react-native";
import { Fence } from "./code/code.tsx";
import { MarkdownRenderContext, QuotedContext } from "./contexts.ts";
import { runsAgainstInterface } from "./direction.ts";
import { ListMarker } from "./list-marker.tsx";
import { LongText } from "./long-text.tsx";
import { cellPlainText, type MarkdownNode } from "./parse/nodes.ts";
import { Prose } from "./prose.tsx";
import { type MarkdownStyles, markdownStyles } from "./styles.ts";
import { Table } from "./table.tsx";

interface BlockProps {
  node: MarkdownNode;
  isFirst?: boolean;
  /** Whether the text is being written at the end of this block. */
  cursor?: boolean | undefined;
}

/** Drawn again only when its own text changes, so that a growing reply costs its last block. */
const Block = memo(function Block({ node, isFirst, cursor }: BlockProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const isQuoted = useContext(QuotedContext);
  switch (node.type) {
    case "heading":
      // The digit of the tag is the level, so "h2" gives 2. The first block has no section above
      // it and gets no extra margin.
      return (
        <Prose
          nodes={node.children}
          style={[headingStyle(styles, node.tag), !isFirst && layout.newSection]}
          cursor={cursor}
          headingLevel={Number(node.tag.slice(1))}
        />
      );
    case "blockquote":
      return <Quote node={node} cursor={cursor} />;
    case "bullet_list":
    case "ordered_list":
      return <List node={node} cursor={cursor} />;
    case "fence":
    case "code_block":
      return <Fence node={node} isGrowing={cursor === true} />;
    case "table":
      return <Table node={node} />;
    case "source":
      return <LongText text={node.content} style={styles.text} />;
    case "hr":
      return <View role="separator" style={styles.rule} />;
    // Paragraphs and whatever else has no case of its own. The quoted style also reaches text in a
    // list inside a quote, since it comes from a context.
    default: {
      const style = isQuoted ? styles.quotedText : styles.text;
      return <Prose nodes={node.children} style={style} cursor={cursor} />;
    }
  }
});

interface BlocksProps {
  nodes: MarkdownNode[];
  cursor?: boolean | undefined;
}

/**
 * Index keys suit text that grows at its end, because finished blocks keep their place. With three
 * nodes only index 2 can get a true cursor, so the props of the others stay equal and `memo` skips
 * them, provided the parser hands over the same node objects.
 */
export const Blocks = ({ nodes, cursor }: BlocksProps) =>
  nodes.map((node, index) => (
    <Block
      key={index}
      node={node}
      isFirst={index === 0}
      cursor={cursor && index === nodes.length - 1}
    />
  ));

function headingStyle(styles: MarkdownStyles, tag: string) {
  switch (tag) {
    case "h1":
      return styles.h1;
    case "h2":
      return styles.h2;
    case "h3":
      return styles.h3;
    default:
      return styles.smallHeading;
  }
}

/**
 * The bar stands on the side where the quote's own text begins, which may be the opposite of the
 * interface's direction.
 */
function Quote({ node, cursor }: BlockProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  const isOpposite = runsAgainstInterface(cellPlainText(node));
  return (
    <QuotedContext value>
      <View style={[styles.quote, isOpposite ? layout.oppositeQuote : layout.quote]}>
        <Blocks nodes={node.children} cursor={cursor} />
      </View>
    </QuotedContext>
  );
}

function List({ node, cursor }: BlockProps) {
  const items = node.children;
  // All markers are sized for the highest number: a start of 9 with two items gives 10, hence two
  // digits. Without the lower bound, a start of 0 with no items would give -1, whose sign would
  // count as a digit.
  const largest = Math.max(1, node.start + items.length - 1);
  return (
    <View role="list" style={layout.blocks}>
      {items.map((item, index) => (
        <ListItem
          key={index}
          node={item}
          number={node.type === "ordered_list" ? node.start + index : undefined}
          digits={String(largest).length}
          cursor={cursor && index === items.length - 1}
        />
      ))}
    </View>
  );
}

interface ListItemProps extends BlockProps {
  number: number | undefined;
  digits: number;
}

const ListItem = memo(function ListItem({ node, number, digits, cursor }: ListItemProps) {
  // Judged for each item, so one list can mix directions.
  const isOpposite = runsAgainstInterface(cellPlainText(node));
  return (
    <View role="listitem" style={[layout.item, isOpposite && layout.oppositeItem]}>
      <ListMarker item={node} number={number} digits={digits} isOpposite={isOpposite} />
      <View style={[layout.blocks, layout.itemContent]}>
        <Blocks nodes={node.children} cursor={cursor} />
      </View>
    </View>
  );
});

const layout = StyleSheet.create({
  // A heading is nearer to its section than to the one that it ends.
  newSection: { marginTop: 8 },
  blocks: { gap: 8, minWidth: 0 },
  item: { flexDirection: "row" },
  oppositeItem: { flexDirection: "row-reverse" },
  itemContent: { flex: 1 },
  quote: { borderStartWidth: 3, paddingStart: 12 },
  oppositeQuote: { borderEndWidth: 3, paddingEnd: 12 },
});
