/*
 * Draws a plain string as one text whose addresses can be pressed. The string is cut into parts:
 * an address with a web origin gets the site's icon and a label, another accepted address a simple
 * link, and the rest is drawn as text.
 */
import { memo } from "react";
import { Text } from "react-native";
import { oppositeText } from "#platform/look/opposite-text.ts";
import { darkTokens, type DesignTokens, fontWeight, typeScale } from "#ui/theme/tokens.ts";
import { MarkdownLinkPressContext } from "../contexts.ts";
import { runsAgainstInterface } from "../direction.ts";
import { inShortRuns } from "../parse/budget.ts";
import { linkFaviconOrigin } from "./link-labels.ts";
import { useLinkPress } from "./link-prompt.tsx";
import { NativeLink, WebsiteLink } from "./link.tsx";
import { plainTextLinkParts } from "./plain-links.ts";

export interface LinkifiedTextProps {
  children: string;
  color: string;
  /**
   * Colours the whole of a simple link, but only the underline of a website link, whose letters
   * keep the text's colour.
   */
  linkColor: string;
  palette?: DesignTokens;
}

/** A user's own text. It is never read as markdown: only its explicit addresses become links. */
export const LinkifiedText = memo(function LinkifiedText({
  children,
  color,
  linkColor,
  palette = darkTokens,
}: LinkifiedTextProps) {
  // Judged from the whole string before it is cut, so one direction style covers all parts.
  const isOpposite = runsAgainstInterface(children);
  // The links below take their press handler from this context, so it has to enclose them.
  return (
    <MarkdownLinkPressContext value={useLinkPress()}>
      <Text style={[typeScale.body, { color }, isOpposite && oppositeText]}>
        {plainTextLinkParts(children).map((part, index) =>
          part.type === "text" ? (
            inShortRuns(part.value)
          ) : linkFaviconOrigin(part.href) === undefined ? (
            <NativeLink key={index} href={part.href} style={{ color: linkColor, ...underlined }}>
              {part.value}
            </NativeLink>
          ) : (
            <WebsiteLink
              key={index}
              href={part.href}
              text={part.value}
              plate={palette.faviconPlate}
              globeColor={color}
              style={{ color, fontWeight: fontWeight.medium }}
              labelStyle={{ textDecorationColor: linkColor, ...underlined }}
            />
          ),
        )}
      </Text>
    </MarkdownLinkPressContext>
  );
});

const underlined = { textDecorationLine: "underline" } as const;
