import type { Translate } from "#i18n/t.ts";
import { openInOwnSpace } from "#ui/frame/open-in-own-space.ts";
import type { SplitViewState } from "#ui/split/split-view.ts";
import { mobileTokens } from "#ui/theme/appearance.ts";
import { openBotActions } from "./bot-actions-menu.ts";
import { ChatHeaderTitle } from "./chat-header-title.tsx";
import { chatRouteParams } from "./chat-route-params.ts";
import { restoreHeaderOptions, threadHeaderLeft, threadHeaderRight } from "./header-buttons.tsx";
import { threadEdgeOptions } from "./header-clearance.ts";

export interface ChatRoute {
  /** A route that isn't on the stack yet has none. */
  key?: string | undefined;
  params?: object | undefined;
}

/**
 * The header of a chat as it slides in, before its screen is there. "Restore" then still does
 * nothing: the screen sets the working one.
 */
export function chatRouteHeader(
  route: ChatRoute,
  t: Translate,
  split: Pick<SplitViewState, "split" | "inboxHidden" | "foldActive">,
) {
  const params = chatRouteParams(route.params);
  const { groupId = "", botId, readOnly } = params;
  const color = mobileTokens().foreground;
  return {
    ...(params.name && { title: params.name }),
    headerTitleAlign: "center" as const,
    ...threadEdgeOptions(),
    headerTitle: () => <ChatHeaderTitle routeKey={route.key ?? ""} params={params} />,
    ...threadHeaderRight({
      inGroup: groupId !== "",
      readOnly: readOnly === "1",
      hasBot: Boolean(botId),
      t,
      color,
      onGroupSettings: () => openInOwnSpace({ pathname: "/group-settings", params: { groupId } }),
      onBotActions: () => openBotActions(route.key),
    }),
    ...threadHeaderLeft({ ...split, t, color }),
    ...(readOnly === "1" && restoreHeaderOptions(t, () => {})),
  };
}
