import { Text, type TextProps } from "react-native";
import { codeDirection, inCodeOrder } from "#platform/look/code-order.tsx";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";

/** Line by line, since empty lines belong to code. */
export const shownCode = (code: string): string =>
  code.split("\n").map(showHiddenCharacters).join("\n");

/** Text that is run or copied. It reads as it runs, whatever stands in it. */
export const ShownCode = ({ children, ...text }: TextProps & { children: string }) => (
  <Text {...codeDirection} {...text}>
    {inCodeOrder(shownCode(children))}
  </Text>
);
