import { Text } from "react-native";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { MessageActionProps } from "../types.ts";
import { withShortMarkRuns } from "../markdown/budget.ts";

export interface QuietLineProps {
  text: string;
  actionProps?: MessageActionProps;
}

/** What a block says, where it has no card. */
export function QuietLine({ text, actionProps }: QuietLineProps) {
  const { mutedForeground } = useMobileTokens();
  if (text === "") return null;
  return (
    <Text {...actionProps} style={[typeScale.secondary, { color: mutedForeground }]}>
      {withShortMarkRuns(text)}
    </Text>
  );
}
