/*
 * Draws a quiet button that opens the sign-in page in the browser's terms, with the current chat
 * as the place to go on to.
 */
import { currentApiBase } from "#client/session/server.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { openAddress } from "#platform/device/links.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";

function tasksAddress({ botId, groupId }: ThreadTarget): string {
  // A group comes before a bot; with neither, the path is just `/app`.
  const chat = groupId
    ? `/g/${encodeURIComponent(groupId)}`
    : botId && `/${encodeURIComponent(botId)}`;
  // The id is encoded twice, as part of the path and again within the query: group "a b" gives
  // `%2Fapp%2Fg%2Fa%2520b`.
  const next = encodeURIComponent(`/app${chat ?? ""}`);
  return new URL(`/sign-in?next=${next}`, currentApiBase()).href;
}

/** Leads to the managed service's own pages, which exist in one language alone. */
export const ManagedTasksButton = (target: ThreadTarget) => (
  <NativeActionButton
    prominence="quiet"
    label="在网页创建和管理任务"
    style={{ alignSelf: "center" }}
    onPress={() => {
      openAddress(tasksAddress(target)).catch(() => showAlert("无法打开任务页面"));
    }}
  />
);
