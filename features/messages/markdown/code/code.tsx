/*
 * Draws a fenced block as code, or as a diagram when the fence counts as Mermaid and isn't blank.
 * The code version is built in either case, because the diagram needs it as its fallback. Its
 * tokens come line by line from `useCodeLines`, and each line is a memoized text inside a sideways
 * scroller. Palette, diagram component, copy button and streaming state arrive through contexts,
 * so the block still shows as code where no diagram component or button is provided.
 */
import { createElement, Fragment, memo, type ReactNode, useContext } from "react";
import { StyleSheet, Text, View } from "react-native";
import { codeDirection, inCodeOrder } from "#platform/look/code-order.tsx";
import type { Appearance } from "#ui/theme/tokens.ts";
import {
  CodeCopyButtonContext,
  MarkdownRenderContext,
  MermaidDiagramContext,
  StreamingContext,
} from "../contexts.ts";
import { isMermaidFence } from "../parse/fences.ts";
import type { MarkdownNode } from "../parse/nodes.ts";
import { withoutFinalNewline } from "../parse/parser.ts";
import { SidewaysScrollView } from "../sideways-scroll.tsx";
import { markdownStyles } from "../styles.ts";
import { codeColor, type CodeToken } from "./code-colors.ts";
import { useCodeLines } from "./code-lines.ts";

interface FenceProps {
  node: MarkdownNode;
  /** Whether more of the code is being written. */
  isGrowing: boolean;
}

/** A block of code, which may hold a diagram. */
export function Fence({ node, isGrowing }: FenceProps) {
  const code = withoutFinalNewline(node.content);
  // The first word of the info is the language, so `ts title=x` gives `ts`. An empty info splits
  // into one empty string, for which the header is left out.
  const [language = ""] = node.info.trim().split(/\s+/);
  const fence = <CodeFence code={code} language={language} isGrowing={isGrowing} />;
  const isDiagram = isMermaidFence(node.info) && code.trim() !== "";
  return isDiagram ? <MermaidFence source={code} fallback={fence} /> : fence;
}

/** A diagram is drawn once the whole reply is there. */
function MermaidFence({ source, fallback }: { source: string; fallback: ReactNode }) {
  const { palette, colorScheme } = useContext(MarkdownRenderContext);
  const Diagram = useContext(MermaidDiagramContext);
  const isStreaming = useContext(StreamingContext);
  // This has to stay below the hooks: streaming ends while the component is mounted, and React
  // needs the same hooks in every render.
  if (!Diagram || isStreaming) return fallback;
  return createElement(Diagram, { source, palette, colorScheme, fallback });
}

interface CodeFenceProps {
  code: string;
  language: string;
  isGrowing: boolean;
}

function CodeFence({ code, language, isGrowing }: CodeFenceProps) {
  const { palette, colorScheme } = useContext(MarkdownRenderContext);
  const styles = markdownStyles(palette);
  const lines = useCodeLines(code, language, isGrowing);
  return (
    <View style={styles.fence}>
      {language === "" ? null : (
        <View style={styles.fenceHeader}>
          <Text style={styles.fenceLanguage}>{language}</Text>
        </View>
      )}
      <CodeScrollView code={code}>
        <View style={styles.fenceCode}>
          {lines.map((line, index) => (
            <CodeLine key={index} tokens={line} colorScheme={colorScheme} />
          ))}
        </View>
      </CodeScrollView>
    </View>
  );
}

/** Code that scrolls sideways, with its copy button beside it. */
function CodeScrollView({ code, children }: { code: string; children: ReactNode }) {
  const CopyButton = useContext(CodeCopyButtonContext);
  const scroller = <SidewaysScrollView direction="ltr">{children}</SidewaysScrollView>;
  // Blank code gets the scroller alone, since there is nothing to copy.
  if (!CopyButton || code.trim() === "") return scroller;
  return (
    <View style={layout.besideButton}>
      {scroller}
      {createElement(CopyButton, { code })}
    </View>
  );
}

interface CodeLineProps {
  tokens: CodeToken[];
  colorScheme: Appearance;
}

/**
 * `memo` compares the token array by identity, so a line is skipped only if it comes with the very
 * array it had before; equal tokens in a new array draw it again. A line without tokens is drawn
 * as a single blank.
 */
const CodeLine = memo(function CodeLine({ tokens, colorScheme }: CodeLineProps) {
  // Context changes get past `memo`, so a new palette reaches lines whose tokens stayed the same.
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  return (
    <Text {...codeDirection} style={[styles.codeLine, { color: codeColor("plain", colorScheme) }]}>
      {tokens.length === 0 ? " " : null}
      {tokens.map(({ text, kind }, index) =>
        kind === "plain" ? (
          <Fragment key={index}>{inCodeOrder(text)}</Fragment>
        ) : (
          <Text key={index} style={{ color: codeColor(kind, colorScheme) }}>
            {inCodeOrder(text)}
          </Text>
        ),
      )}
    </Text>
  );
});

const layout = StyleSheet.create({
  // Without a limit, a phone makes the row as wide as the bubble allows plus the button.
  besideButton: { maxWidth: "100%", flexDirection: "row", alignItems: "flex-start" },
});
