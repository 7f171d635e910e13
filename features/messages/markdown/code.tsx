/*
 * Draws fenced and indented code: a header for the language, a sideways scroller, a copy button
 * and the coloured lines. `Fence` decides between a diagram and code, and everything shown as code
 * goes through `CodeFence`. Colours come line by line from `useCodeLines`, while the copy button
 * gets the code as one string. The button and the diagram are taken from contexts, and without
 * them the code is drawn alone.
 */
import { createElement, memo, type ReactNode, useContext } from "react";
import { StyleSheet, Text, View } from "react-native";
import type { Appearance } from "#ui/theme/tokens.ts";
import { codeColor, type CodeToken } from "./code-colors.ts";
import { useCodeLines } from "./code-lines.ts";
import { CodeCopyButtonContext, MarkdownRenderContext, MermaidDiagramContext } from "./contexts.ts";
import type { MarkdownNode } from "./nodes.ts";
import { withoutFinalNewline } from "./parser.ts";
import { SidewaysScrollView } from "./sideways-scroll.tsx";
import { markdownStyles } from "./styles.ts";

interface CodeProps {
  node: MarkdownNode;
}

/** Code between fences. One that holds a diagram is drawn as such once it is complete. */
export function Fence({ node }: CodeProps) {
  const { streaming, palette, colorScheme } = useContext(MarkdownRenderContext);
  const Diagram = useContext(MermaidDiagramContext);
  const code = withoutFinalNewline(node.content);
  // Only the first word counts: "ts title" gives "ts". An empty info string gives "", which means
  // no header.
  const [language = ""] = node.info.trim().split(/\s+/);
  const fence = <CodeFence code={code} language={language} />;
  const isDiagram = language.toLowerCase() === "mermaid" && code.trim() !== "";
  // Half-written source isn't handed to the diagram, so while streaming, the code is shown
  // instead.
  if (!Diagram || !isDiagram || streaming) return fence;
  // The finished fence goes along as `fallback`, for the diagram component to show in its own
  // place.
  return createElement(Diagram, { source: code, palette, colorScheme, fallback: fence });
}

function CodeFence({ code, language }: { code: string; language: string }) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  return (
    <View style={styles.fence}>
      {language === "" ? null : (
        <View style={styles.fenceHeader}>
          <Text style={styles.fenceLanguage}>{language}</Text>
        </View>
      )}
      <CodeScrollView code={code}>
        <CodeLines code={code} language={language} />
      </CodeScrollView>
    </View>
  );
}

/**
 * Indented code has no info string, so it never has a header or becomes a diagram.
 */
export function IndentedCode({ node }: CodeProps) {
  return <CodeFence code={withoutFinalNewline(node.content)} language="" />;
}

/** Code that scrolls sideways, with its copy button beside it. */
export function CodeScrollView({ code, children }: { code: string; children: ReactNode }) {
  const CopyButton = useContext(CodeCopyButtonContext);
  const scroller = <SidewaysScrollView>{children}</SidewaysScrollView>;
  // Blank code would leave nothing to copy, so it gets no button.
  if (!CopyButton || code.trim() === "") return scroller;
  return (
    <View style={layout.besideButton}>
      {scroller}
      {createElement(CopyButton, { code })}
    </View>
  );
}

function CodeLines({ code, language }: { code: string; language: string }) {
  const { palette, colorScheme, streaming } = useContext(MarkdownRenderContext);
  const lines = useCodeLines(code, language, streaming);
  return (
    // Code reads from left to right in every language.
    <View {...leftToRight} style={markdownStyles(palette).fenceCode}>
      {lines.map((line, index) => (
        <CodeLine key={index} tokens={line} colorScheme={colorScheme} />
      ))}
    </View>
  );
}

/**
 * Typed as a plain `object`, so the spread passes `dir` on without TypeScript matching it against
 * the props of View.
 */
const leftToRight: object = { dir: "ltr" };

interface CodeLineProps {
  tokens: CodeToken[];
  colorScheme: Appearance;
}

/**
 * Drawn again only when its token array is a different object, so lines that keep theirs cost
 * nothing while code grows.
 */
const CodeLine = memo(function CodeLine({ tokens, colorScheme }: CodeLineProps) {
  const styles = markdownStyles(useContext(MarkdownRenderContext).palette);
  // Plain pieces stay bare strings and inherit the colour of the line; only the others need an
  // element.
  return (
    <Text style={[styles.codeLine, { color: codeColor("plain", colorScheme) }]}>
      {tokens.map(({ text, kind }, index) =>
        kind === "plain" ? (
          text
        ) : (
          <Text key={index} style={{ color: codeColor(kind, colorScheme) }}>
            {text}
          </Text>
        ),
      )}
    </Text>
  );
});

const layout = StyleSheet.create({
  besideButton: { flexDirection: "row", alignItems: "flex-start" },
});
