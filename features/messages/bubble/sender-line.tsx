import { useContext } from "react";
import { StyleSheet, Text } from "react-native";
import type { MessageRole } from "#contract/messages/message.ts";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { MessageNoteContext } from "../context.ts";
import { bubbleStyles } from "./bubble-styles.ts";

/** The bot that speaks. */
export interface MessageSender {
  name: string;
  color: string | undefined;
}

export interface SenderLineProps {
  role: MessageRole;
  sender: MessageSender | undefined;
  isShown: boolean;
  /** Over a card, which has no place for it inside. */
  isAboveCard?: boolean;
}

/** Where a look at the bubble tells who speaks, the name is there for screen readers alone. */
export function SenderLine({ role, sender, isShown, isAboveCard }: SenderLineProps) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const note = useContext(MessageNoteContext);
  const name = role === "user" ? t("You") : sender?.name;
  if (!name) return null;
  const color = sender?.color ?? mutedForeground;
  const shown = [bubbleStyles.smallPrint, { color }, isAboveCard && styles.aboveCard];
  return (
    <>
      <Text numberOfLines={1} style={isShown && sender ? shown : styles.spoken}>
        {name}
      </Text>
      {note ? <Text style={styles.spoken}>{note}</Text> : null}
    </>
  );
}

const styles = StyleSheet.create({
  /** In line with the card's texts. */
  aboveCard: { marginHorizontal: 16, marginBottom: -4 },
  spoken: { position: "absolute", width: 1, height: 1, overflow: "hidden", userSelect: "none" },
});
