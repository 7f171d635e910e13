import { type ReactNode, useContext } from "react";
import {
  type GestureResponderEvent,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
} from "react-native";
import { copiedAs } from "#platform/device/copied-as.ts";
import {
  MarkdownLinkPressContext,
  MarkdownRenderContext,
  MentionRendererContext,
} from "../contexts.ts";
import { markdownMentionId } from "../mention-links.ts";
import { cellPlainText, type MarkdownNode } from "../parse/nodes.ts";
import { markdownStyles } from "../styles.ts";
import { sanitizeMarkdownUrl } from "./addresses.ts";
import { LinkFavicon } from "./link-favicon.tsx";
import { linkFaviconOrigin, linkLabel } from "./link-labels.ts";

interface MarkdownLinkProps {
  node: MarkdownNode;
  /** The link's text as drawn. */
  children: ReactNode;
}

/** A link inside a text. One that may not be opened is plain text. */
export function MarkdownLink({ node, children }: MarkdownLinkProps) {
  const { palette } = useContext(MarkdownRenderContext);
  const styles = markdownStyles(palette);
  const text = node.children.every(({ type }) => type === "text") ? cellPlainText(node) : undefined;
  const botId = markdownMentionId(node.address);
  if (botId !== undefined) {
    return (
      <Mention botId={botId} name={text ?? ""}>
        {children}
      </Mention>
    );
  }
  const href = sanitizeMarkdownUrl(node.address);
  if (href === undefined) return children;
  if (linkFaviconOrigin(href) === undefined) {
    return (
      <NativeLink href={href} style={styles.link}>
        {children}
      </NativeLink>
    );
  }
  return (
    <WebsiteLink
      href={href}
      text={text}
      plate={palette.faviconPlate}
      globeColor={palette.mutedForeground}
      style={styles.websiteLink}
      labelStyle={styles.websiteLinkLabel}
    >
      {children}
    </WebsiteLink>
  );
}

function Mention({ botId, name, children }: { botId: string; name: string; children: ReactNode }) {
  const renderMention = useContext(MentionRendererContext);
  return renderMention?.(botId, name) ?? children;
}

interface WebsiteLinkProps {
  href: string;
  /** As written, when that is text alone. */
  text: string | undefined;
  /** The colour behind the site's icon. */
  plate: string;
  globeColor: string;
  style: TextStyle;
  labelStyle: TextStyle;
  /** Stands there without a text. */
  children?: ReactNode;
}

/**
 * The site's icon, then the label, which keeps its own direction whatever the text around it has.
 * The icon never stays behind alone at a line's end.
 */
export function WebsiteLink(props: WebsiteLinkProps) {
  const { href, text } = props;
  const label = text === undefined ? undefined : linkLabel(text, href);
  return (
    <NativeLink href={href} label={label} style={[props.style, unbroken]}>
      <LinkFavicon href={href} plate={props.plate} globeColor={props.globeColor} />
      <Text {...copiedAs("")}>{"\u2060\u2068"}</Text>
      <Text {...(label === text ? null : copiedAs(href))} style={[props.labelStyle, broken]}>
        {label ?? props.children}
      </Text>
      <Text {...copiedAs("")}>{"\u2069"}</Text>
    </NativeLink>
  );
}

/** Browsers break the line behind an icon even where the text forbids it. Phones know no such style. */
const unbroken: object = { whiteSpace: "nowrap" };
const broken: object = { whiteSpace: "pre-wrap" };

interface NativeLinkProps {
  /** An address that was judged. */
  href: string;
  label?: string | undefined;
  style?: StyleProp<TextStyle>;
  children: ReactNode;
}

/** A press asks before it leaves the app. */
export function NativeLink({ href, label, style, children }: NativeLinkProps) {
  const link = useLink(href);
  return (
    <Text role="link" aria-label={label} style={style} {...link}>
      {children}
    </Text>
  );
}

/** The same around what isn't text. */
export function BlockLink({ href, children }: { href: string; children: ReactNode }) {
  const link = useLink(href);
  return (
    <Pressable role="link" {...link}>
      {children}
    </Pressable>
  );
}

/** Browsers get a real link, to see where it leads, copy it or open it in a new tab. */
function useLink(href: string) {
  const press = useContext(MarkdownLinkPressContext);
  const anchor: object = { href, hrefAttrs: { target: "_blank", rel: "noopener noreferrer" } };
  return {
    ...anchor,
    onPress(event: GestureResponderEvent) {
      event.preventDefault();
      press(href);
    },
  };
}
