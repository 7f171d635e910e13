import type { BackgroundTaskStatus, MessageBlockOf } from "#contract/messages/blocks.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import type { BackgroundTaskView, MessageActionProps } from "../../types.ts";
import { StatusCard, type WorkStatus } from "./status-card.tsx";

export interface BackgroundTaskCardProps {
  block: MessageBlockOf<"background_task">;
  view: BackgroundTaskView | undefined;
  onJump: (messageId: string) => void;
  actionProps?: MessageActionProps;
}

function taskStatus(status: BackgroundTaskStatus, t: Translate): WorkStatus {
  switch (status) {
    case "waiting":
      return { text: t("Waiting for answer"), tone: "warning" };
    case "completed":
      return { text: t("Completed"), tone: "success" };
    case "failed":
      return { text: t("Failed"), tone: "destructive" };
    case "cancelled":
      return { text: t("Cancelled"), tone: "mutedForeground" };
    case "queued":
    case "running":
    default:
      return { text: t("In progress"), tone: "mutedForeground" };
  }
}

/** Once the task has a result, the card leads to it. */
export function BackgroundTaskCard({ block, view, onJump, actionProps }: BackgroundTaskCardProps) {
  const { t } = useI18n();
  const result = view?.resultMessageId;
  return (
    <StatusCard
      title={block.title}
      titleLines={1}
      status={taskStatus(view?.status ?? block.status, t)}
      press={result ? { role: "button", onPress: () => onJump(result) } : undefined}
      actionProps={actionProps}
    />
  );
}
