import { StyleSheet, Text, type TextProps } from "react-native";
import { withShortMarkRuns } from "#shared/text/hidden-characters.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { fontWeight, typeScale } from "#ui/theme/tokens.ts";

export type CardTone = "cardForeground" | "mutedForeground" | "success" | "warning" | "destructive";

interface CardTextProps extends Omit<TextProps, "children"> {
  children: string;
  tone?: CardTone;
}

function CardText({ children, tone = "mutedForeground", style, ...text }: CardTextProps) {
  const tokens = useMobileTokens();
  if (children === "") return null;
  return (
    // A phone calls a text with a long press a link, unless it is told otherwise.
    <Text accessibilityRole="text" {...text} style={[styles.text, style, { color: tokens[tone] }]}>
      {withShortMarkRuns(children)}
    </Text>
  );
}

export const CardTitle = ({ style, ...text }: CardTextProps) => (
  <CardText tone="cardForeground" {...text} style={[typeScale.cardTitle, style]} />
);

/** A second line, below the title. */
export const CardNote = (text: CardTextProps) => <CardText {...text} style={typeScale.secondary} />;

/** A word or two at the end of the title's line. */
export const CardStatus = (text: CardTextProps) => <CardText {...text} style={styles.status} />;

/** Stands in place of the buttons once one of them was pressed. */
export const CardOutcome = (text: CardTextProps) => <CardText {...text} style={styles.outcome} />;

const styles = StyleSheet.create({
  // Without the minimum a browser keeps a long address in one piece, and the card cuts its end off.
  text: { flexShrink: 1, minWidth: 0 },
  status: { ...typeScale.caption, flexShrink: 0, maxWidth: "60%", marginStart: "auto" },
  outcome: { ...typeScale.secondary, fontWeight: fontWeight.medium },
});
