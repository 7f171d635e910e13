import { Text } from "react-native";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import { botLook } from "../../presentation/bot-look.ts";
import { BotMention } from "../../presentation/bot-mention.tsx";
import type { MessageBubbleProps } from "../../types.ts";
import { BackgroundTaskCard } from "./background-task-card.tsx";
import { CloudAgentCard } from "./cloud-agent-card.tsx";
import type { SpecialMessageBlock } from "./special-block.ts";
import { SubagentCard } from "./subagent-card.tsx";

export interface SpecialMessageCardProps extends Pick<
  MessageBubbleProps,
  "actionProps" | "bots" | "members" | "onOpenBot" | "onHelperToggle" | "backgroundTasks" | "onJump"
> {
  special: SpecialMessageBlock;
}

/** Work that goes on beside the conversation. */
export function SpecialMessageCard({ special, ...props }: SpecialMessageCardProps) {
  const { actionProps, onHelperToggle, backgroundTasks, onJump } = props;
  switch (special.kind) {
    case "subagent":
      return (
        <SubagentCard block={special} actionProps={actionProps} onHelperToggle={onHelperToggle} />
      );
    case "background_task":
      return (
        <BackgroundTaskCard
          block={special}
          view={backgroundTasks?.get(special.runId)}
          onJump={onJump}
          actionProps={actionProps}
        />
      );
    case "cloud_agent":
      return <CloudAgentCard block={special} actionProps={actionProps} />;
    case "child_bot":
      return <ChildBotLine {...props} block={special} />;
  }
}

interface ChildBotLineProps extends Omit<SpecialMessageCardProps, "special"> {
  block: MessageBlockOf<"child_bot">;
}

function ChildBotLine({ block, bots, members, onOpenBot, actionProps }: ChildBotLineProps) {
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const { color, avatarSet } = botLook(bots, members, block.botId);
  const fate = { created: "", archived: t("archived"), deleted: t("deleted") }[block.status];
  return (
    <Text
      accessibilityRole="text"
      {...actionProps}
      style={[typeScale.body, { alignSelf: "flex-start", color: tokens.mutedForeground }]}
    >
      <BotMention
        block={block}
        color={color}
        avatarSet={avatarSet}
        tokens={tokens}
        onOpenBot={onOpenBot}
      />
      {fate ? ` ${fate}` : null}
    </Text>
  );
}
