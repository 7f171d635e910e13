/*
 * Draws a mention of an app within a line of text, its icon before the words.
 */
import { Text, View } from "react-native";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { fontWeight } from "#ui/theme/tokens.ts";
import { inlineIcon } from "../presentation/inline-icon.ts";

export interface AppMentionProps {
  /** As it was written, with its "@". */
  text: string;
  logo: string | null | undefined;
  color: string;
}

export function AppMention({ text, logo, color }: AppMentionProps) {
  return (
    <Text style={{ color, fontWeight: fontWeight.medium }}>
      <View style={inlineIcon}>
        <ConnectorIcon name={text.slice(1)} logo={logo} size={16} />
      </View>
      {text}
    </Text>
  );
}
