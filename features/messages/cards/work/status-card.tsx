import { Pressable, StyleSheet, View } from "react-native";
import { pressShape } from "#platform/look/page-look.ts";
import { androidRipple, withAlpha } from "#ui/controls/press.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import type { MessageActionProps } from "../../types.ts";
import { cardStyles } from "../card-styles.ts";
import { CardNote, CardStatus, CardTitle, type CardTone } from "../card-texts.tsx";

export interface WorkStatus {
  text: string;
  tone: CardTone;
}

export interface StatusCardProps {
  title: string;
  titleLines?: number;
  status: WorkStatus;
  note?: string | undefined;
  /** Without it the card is only a text. */
  press: { role: "button" | "link"; onPress: () => void } | undefined;
  actionProps: MessageActionProps | undefined;
}

/** A piece of work and how it stands. */
export function StatusCard(props: StatusCardProps) {
  const { title, titleLines, status, note = "", press, actionProps } = props;
  const { card, foreground } = useMobileTokens();
  const { onLongPress, ...accessibility } = actionProps ?? {};
  const surface = {
    ...accessibility,
    accessibilityLabel: `${title}: ${status.text}`,
    style: [cardStyles.card, cardStyles.texts, { backgroundColor: card }, styles.card],
  };
  const content = (
    <>
      <View style={cardStyles.titleRow}>
        <CardTitle numberOfLines={titleLines}>{title}</CardTitle>
        <CardStatus tone={status.tone}>{status.text}</CardStatus>
      </View>
      <CardNote>{note}</CardNote>
    </>
  );
  if (!press) {
    return (
      <View accessible accessibilityRole="text" {...surface}>
        {content}
      </View>
    );
  }
  return (
    <Pressable
      {...surface}
      accessibilityRole={press.role}
      onPress={press.onPress}
      onLongPress={onLongPress}
      android_ripple={androidRipple(withAlpha(foreground, 0.12))}
    >
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({ card: { paddingVertical: 14, ...pressShape } });
