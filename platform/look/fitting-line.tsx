import { Text, type TextProps } from "react-native";

export interface FittingLineProps extends TextProps {
  children: string | undefined;
}

/**
 * One line that gets smaller where it has no room. In a browser it ends in "…" at seven tenths of
 * its size; Android makes it ever smaller.
 */
export const FittingLine = (props: FittingLineProps) => (
  <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.7} {...props} />
);
