import { Text, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { enterKey } from "#platform/input/enter-key.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { botNameColor } from "#shared/avatars/bot-colors.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { type DesignTokens, fontWeight } from "#ui/theme/tokens.ts";
import type { KnownBot } from "../types.ts";
import { inlineIcon } from "./inline-icon.ts";

export interface BotMentionProps {
  block: Pick<MessageBlockOf<"child_bot">, "botId" | "name" | "status">;
  /** Without one the bot is no longer among those that can be opened. */
  color: string | undefined;
  avatarSet?: KnownBot["avatarSet"];
  /** In the user's own bubble, on whose fill no bot's colour can be read. */
  textColor?: string;
  tokens: DesignTokens;
  onOpenBot: (botId: string, name: string) => void;
}

/** A bubble can have the very colour of the face. */
const onFill = { margin: -1, padding: 1, borderRadius: 5 };

/** A bot's face and name within a text. */
export function BotMention({
  block,
  color,
  avatarSet,
  textColor,
  tokens,
  onOpenBot,
}: BotMentionProps) {
  const { botId, name, status } = block;
  if (status !== "created" || !color) {
    return (
      <Text style={{ color: textColor ?? tokens.foreground, fontWeight: fontWeight.medium }}>
        <View style={inlineIcon}>
          <NativeSymbol
            android="person-outline"
            size={14}
            color={textColor ?? tokens.mutedForeground}
          />
        </View>
        {name}
      </Text>
    );
  }
  const open = () => onOpenBot(botId, name);
  return (
    <Text
      accessibilityRole="link"
      {...textPressLook}
      onPress={open}
      {...enterKey(open)}
      style={{
        color: textColor ?? botNameColor(botId, color, tokens.muted),
        fontWeight: fontWeight.medium,
      }}
    >
      <View style={inlineIcon}>
        <View style={textColor !== undefined && [onFill, { backgroundColor: tokens.background }]}>
          <BotAvatar color={color} avatarSet={avatarSet} identity={botId} size={16} />
        </View>
      </View>
      {name}
    </Text>
  );
}
