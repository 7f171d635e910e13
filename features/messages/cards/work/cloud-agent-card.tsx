import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { type Translate, useI18n } from "#i18n/t.ts";
import { openAddress } from "#platform/device/links.ts";
import { cloudAgentHttpsUrl } from "#shared/thread/cloud-agents.ts";
import type { MessageActionProps } from "../../types.ts";
import { StatusCard, type WorkStatus } from "./status-card.tsx";

export interface CloudAgentCardProps {
  block: MessageBlockOf<"cloud_agent">;
  actionProps: MessageActionProps;
}

function agentStatus({ status }: MessageBlockOf<"cloud_agent">, t: Translate): WorkStatus {
  switch (status) {
    case "running":
      return { text: t("running"), tone: "warning" };
    case "finished":
      return { text: t("finished"), tone: "success" };
    case "cancelled":
      return { text: t("cancelled"), tone: "destructive" };
    case "expired":
      return { text: t("expired"), tone: "destructive" };
    case "failed":
    default:
      return { text: t("failed"), tone: "destructive" };
  }
}

/** Where the device can't open the address, the press does nothing. */
const open = (address: string) => void openAddress(address).catch(() => {});

/** A coding agent that runs elsewhere. It leads to its pull request, or else to its own page. */
export function CloudAgentCard({ block, actionProps }: CloudAgentCardProps) {
  const { t } = useI18n();
  const pullRequest = cloudAgentHttpsUrl(block.prUrl);
  const link = pullRequest ?? cloudAgentHttpsUrl(block.url);
  return (
    <StatusCard
      title={block.title || t("Cloud agent")}
      status={agentStatus(block, t)}
      note={pullRequest ? t("Pull request") : block.branch}
      press={link ? { role: "link", onPress: () => open(link) } : undefined}
      actionProps={actionProps}
    />
  );
}
