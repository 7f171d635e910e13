import { type ComponentType, createContext, type ReactNode } from "react";
import { darkTokens, type Appearance, type DesignTokens } from "#ui/theme/tokens.ts";

export interface MermaidDiagramProps {
  source: string;
  palette: DesignTokens;
  colorScheme: Appearance;
  /** The diagram's code, for whenever it can't be drawn. */
  fallback: ReactNode;
}

/** Without one, diagrams show as code. */
export const MermaidDiagramContext = createContext<ComponentType<MermaidDiagramProps> | undefined>(
  undefined,
);

/** Without one, code can't be copied by a button. */
export const CodeCopyButtonContext = createContext<ComponentType<{ code: string }> | undefined>(
  undefined,
);

export interface MarkdownRender {
  palette: DesignTokens;
  colorScheme: Appearance;
}

export const MarkdownRenderContext = createContext<MarkdownRender>({
  palette: darkTokens,
  colorScheme: "dark",
});

/** Apart from the colours, so that the end of a reply draws only what waited for it. */
export const StreamingContext = createContext(false);

export const MarkdownLinkPressContext = createContext<(address: string) => void>(() => {});

/** Draws the mention of a bot, or nothing when the message doesn't mention it. */
export type RenderMention = (botId: string, name: string) => ReactNode;

export const MentionRendererContext = createContext<RenderMention | undefined>(undefined);

/** Inside a quote, text steps back. */
export const QuotedContext = createContext(false);
