import type { LoadedMessage } from "#shared/thread/loaded-thread.ts";
import { isBlockOf } from "../../presentation/message-presentation.ts";
import type { MessageActionProps } from "../../types.ts";
import { AppConnectCard } from "./app-connect-card.tsx";
import { McpApprovalCard } from "./mcp-approval-card.tsx";

export interface AppCardsProps {
  message: LoadedMessage;
  /** The thread's bot, for a message that names none. */
  botId: string;
  actionProps: MessageActionProps;
}

/** The apps that a message asks to connect, then the tool servers that it asks to approve. */
export function AppCards({ message, botId, actionProps }: AppCardsProps) {
  const { onLongPress: _, ...accessibility } = actionProps;
  const card = { ...accessibility, botId: message.botId ?? botId, threadId: message.threadId };
  return (
    <>
      {message.blocks.filter(isBlockOf("app_connect")).map((block, index) => (
        <AppConnectCard key={index} {...card} messageId={message.id} block={block} />
      ))}
      {message.blocks.filter(isBlockOf("mcp_approval")).map((block, index) => (
        <McpApprovalCard key={index} {...card} block={block} />
      ))}
    </>
  );
}
