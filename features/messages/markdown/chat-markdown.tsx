/*
 * Parses a reply and draws it inside the contexts that its blocks read: link presses, mentions,
 * streaming, favicons and colours. `ChatMarkdown` owns the parser and passes its nodes to
 * `MarkdownView`, which can also be given nodes parsed elsewhere. While the text streams, the last
 * block carries the cursor and favicons are paused.
 */
import { memo, useMemo, useState } from "react";
import { View } from "react-native";
import { type Appearance, darkTokens, type DesignTokens } from "#ui/theme/tokens.ts";
import { Blocks } from "./block.tsx";
import {
  MarkdownLinkPressContext,
  MarkdownRenderContext,
  MentionRendererContext,
  type RenderMention,
  StreamingContext,
} from "./contexts.ts";
import { LinkFaviconsPausedContext } from "./links/favicons.ts";
import { useLinkPress } from "./links/link-prompt.tsx";
import type { MarkdownNode } from "./parse/nodes.ts";
import { replyParser } from "./parse/parse.ts";
import { markdownStyles } from "./styles.ts";

export interface ChatMarkdownProps {
  children: string;
  /** Whether the text is still being written. */
  streaming?: boolean;
  /**
   * Handed on through a context, which compares by identity: a new function on each draw would
   * redraw its readers even in finished blocks.
   */
  renderMention?: RenderMention | undefined;
  palette?: DesignTokens;
  colorScheme?: Appearance;
}

/** Draws markdown that others wrote. Nothing in it can run, and every address is judged. */
export const ChatMarkdown = memo(function ChatMarkdown({
  children,
  streaming = false,
  renderMention,
  palette = darkTokens,
  colorScheme = "dark",
}: ChatMarkdownProps) {
  // `useState` calls `replyParser` once and keeps the function it returns, so each mounted reply
  // has one parser for its whole life.
  const [parse] = useState(replyParser);
  return (
    <MarkdownView
      blocks={parse(children, streaming)}
      streaming={streaming}
      renderMention={renderMention}
      palette={palette}
      colorScheme={colorScheme}
    />
  );
});

interface MarkdownViewProps extends Omit<ChatMarkdownProps, "children"> {
  blocks: MarkdownNode[];
  palette: DesignTokens;
  colorScheme: Appearance;
}

/** Draws what was parsed. */
export function MarkdownView(props: MarkdownViewProps) {
  const { blocks, streaming = false, renderMention, palette, colorScheme } = props;
  // A new object here would redraw every reader of the context, past any `memo`, so it changes
  // only with the colours.
  const render = useMemo(() => ({ palette, colorScheme }), [palette, colorScheme]);
  return (
    <MarkdownLinkPressContext value={useLinkPress()}>
      <MentionRendererContext value={renderMention}>
        <StreamingContext value={streaming}>
          <LinkFaviconsPausedContext value={streaming}>
            <MarkdownRenderContext value={render}>
              <View style={markdownStyles(palette).body}>
                <Blocks nodes={blocks} cursor={streaming} />
              </View>
            </MarkdownRenderContext>
          </LinkFaviconsPausedContext>
        </StreamingContext>
      </MentionRendererContext>
    </MarkdownLinkPressContext>
  );
}
