/*
 * Draws the small picture in front of a mention: a symbol for a routine, the connector's own icon,
 * a round badge with a letter for a group or everyone, and a coloured square for a bot. All are
 * laid out from one size, so that the names beside them line up. Colours come from the theme,
 * except that a bot shows its own where its avatar value yields one.
 */
import { StyleSheet, Text, View } from "react-native";
import { parseBotAvatarValue } from "#contract/avatar-value.ts";
import { resolvePersonaColorDef } from "#shared/avatars/bot-colors.ts";
import type { BotMention, ComposerMentionOption } from "#shared/composer/mentions.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { ConnectorIcon } from "#ui/icons/connector-icon.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

const SIZE = 16;

export function MentionOptionIcon({ option }: { option: ComposerMentionOption }) {
  const { mutedForeground, border: borderColor } = useMobileTokens();
  switch (option.kind) {
    case "routine":
      return (
        <NativeSymbol ios="clock" android="time-outline" size={SIZE} color={mutedForeground} />
      );
    case "connector":
      return <ConnectorIcon name={option.name} logo={option.logo} size={SIZE} />;
    case "group":
      return <Badge letter="G" />;
    case "everyone":
      return <Badge letter="@" />;
    case "bot": {
      // A bot with a photo or without a colour gets the muted grey of the symbols.
      const backgroundColor = squareColor(option) ?? mutedForeground;
      return <View style={[styles.square, { backgroundColor, borderColor }]} />;
    }
  }
}

/** A photo has none. */
function squareColor({ id, color }: BotMention) {
  const avatar = parseBotAvatarValue(color ?? "");
  if (!color || avatar.kind === "image") return undefined;
  // An avatar value that holds no colour passes undefined, which leaves the choice to the resolver
  // with the id at hand.
  return resolvePersonaColorDef(id, "color" in avatar ? avatar.color : undefined).hex;
}

/**
 * The circle has a fixed size, so the letter must not grow with the system's font size. It is
 * hidden from screen readers, as it is only decoration.
 */
function Badge({ letter }: { letter: string }) {
  const { accent, foreground } = useMobileTokens();
  return (
    <View style={[styles.badge, { backgroundColor: accent }]}>
      <Text aria-hidden allowFontScaling={false} style={[styles.letter, { color: foreground }]}>
        {letter}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // The edge tells a white bot from the list.
  square: { width: SIZE, height: SIZE, borderRadius: 5, borderWidth: StyleSheet.hairlineWidth },
  badge: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: "center",
    justifyContent: "center",
  },
  letter: { fontSize: 10, lineHeight: 14, fontWeight: "600" },
});
