import { useWindowDimensions, View } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { useI18n } from "#i18n/t.ts";
import {
  TAKEOVER_COMPUTER_PENDING_STATE,
  TAKEOVER_COMPUTER_SKIPPED_STATE,
} from "#shared/thread/takeover.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { useThreadReadOnly } from "../context.ts";
import { ChatMarkdown } from "../markdown/chat-markdown.tsx";
import { threadCardWidth } from "../presentation/choices.ts";
import type { MessageAccessibility } from "../types.ts";
import { cardStyles } from "./card-styles.ts";
import { CardStatus, CardTitle, type CardTone } from "./card-texts.tsx";

export interface ComputerCardProps extends MessageAccessibility {
  block: MessageBlockOf<"computer">;
  /** Missing where it isn't known whose computer it is. */
  onOpen?: (() => void) | undefined;
}

function toneOf(state: string): CardTone {
  if (state === TAKEOVER_COMPUTER_PENDING_STATE) return "warning";
  return state === TAKEOVER_COMPUTER_SKIPPED_STATE ? "mutedForeground" : "success";
}

/** What a bot says about its computer, such as that the user has to take over. */
export function ComputerCard({ block, onOpen, ...accessibility }: ComputerCardProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  const isReadOnly = useThreadReadOnly();
  const width = threadCardWidth(useWindowDimensions().width);
  return (
    <View style={[cardStyles.card, { width, backgroundColor: tokens.card }]}>
      <View style={cardStyles.titleRow}>
        <CardTitle {...accessibility}>{t("Computer")}</CardTitle>
        <CardStatus tone={toneOf(block.state)}>{block.state}</CardStatus>
      </View>
      {block.text ? (
        <ChatMarkdown palette={tokens} colorScheme={colorScheme}>
          {block.text}
        </ChatMarkdown>
      ) : null}
      {onOpen && !isReadOnly ? (
        <NativeActionButton label={t("Open computer")} fill={false} onPress={onOpen} />
      ) : null}
    </View>
  );
}
