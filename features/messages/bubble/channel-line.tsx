/*
 * Shows a channel's message as two centred, muted lines: the provider's label, and under it who
 * wrote what.
 */
import { Text } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { messagingProviderLabel } from "#shared/roster/messaging-providers.ts";
import { withShortMarkRuns } from "#shared/text/hidden-characters.ts";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import type { MessageActionProps } from "../types.ts";
import { bubbleStyles } from "./bubble-styles.ts";
import { MessageSurface } from "./message-surface.tsx";

export interface ChannelLineProps {
  block: MessageBlockOf<"channel_message">;
  tokens: DesignTokens;
  actionProps: MessageActionProps;
}

/** What someone wrote over a messaging channel. */
export function ChannelLine({ block, tokens, actionProps }: ChannelLineProps) {
  // The sender and the text are joined before `withShortMarkRuns` sees them, so it covers both:
  // "Ada" and "hi" go in as "Ada: hi".
  const { provider, transport, fromLabel, text } = block;
  // Without `as const` the alignment would widen to a plain string, which a text style doesn't
  // accept.
  const centred = { color: tokens.mutedForeground, textAlign: "center" } as const;
  return (
    <MessageSurface actionProps={actionProps} style={[bubbleStyles.fullWidth, { gap: 2 }]}>
      <Text style={[centred, { fontSize: 12, lineHeight: 16 }]}>
        {messagingProviderLabel(provider, transport)}
      </Text>
      <Text style={[centred, bubbleStyles.event]}>
        {withShortMarkRuns(`${fromLabel}: ${text}`)}
      </Text>
    </MessageSurface>
  );
}
