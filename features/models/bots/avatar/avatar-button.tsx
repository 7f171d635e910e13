/*
 * Shows a bot's avatar as a button and, once pressed, the sheet that edits it. The look comes from
 * the parent and goes to both the face and the sheet, so an edit appears in the two places as soon
 * as the parent passes a new look down. The component itself keeps nothing but whether the sheet
 * is open.
 */
import { useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import type { Bot } from "#contract/bots/bot.ts";
import { BotAvatar } from "#features/avatars/bot-avatar.tsx";
import { useI18n } from "#i18n/t.ts";
import { pressShape } from "#platform/look/page-look.ts";
import { runStatusOf } from "#shared/runs/run-status.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { type AvatarLook, AvatarSheet } from "./avatar-sheet.tsx";

interface AvatarButtonProps {
  bot: Bot;
  /**
   * The face takes its colour and set from here and not from the bot, so edits show before they
   * are saved.
   */
  look: AvatarLook;
  onChange: (change: Partial<AvatarLook>) => void;
}

/** The bot's face, which opens the sheet that changes it. */
export function AvatarButton({ bot, look, onChange }: AvatarButtonProps) {
  const { t } = useI18n();
  const { card, background } = useMobileTokens();
  // The sheet is mounted only while this is true, so it starts anew at each opening.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Pressable
        role="button"
        aria-label={t("Edit avatar")}
        onPress={() => setOpen(true)}
        style={[styles.button, pressShape]}
      >
        <BotAvatar
          color={look.color}
          avatarSet={look.avatarSet}
          identity={bot.id}
          status={runStatusOf(bot.status)}
          size={64}
        />
        <View style={[styles.badge, { backgroundColor: card, borderColor: background }]}>
          <NativeSymbol ios="pencil" android="create-outline" size={15} />
        </View>
      </Pressable>
      {isOpen ? (
        <AvatarSheet bot={bot} look={look} onChange={onChange} onClose={() => setOpen(false)} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: "center", padding: 8, borderRadius: 24 },
  badge: {
    position: "absolute",
    end: 2,
    bottom: 2,
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 2,
    alignItems: "center",
    justifyContent: "center",
  },
});
