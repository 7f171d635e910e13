import { usePathname } from "expo-router";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { useOpenRouteParams } from "#ui/frame/use-route-params.ts";

/** The chat that is open beside the inbox or on top of it. */
export function useChatInFront(): ThreadTarget {
  const path = usePathname();
  const { botId, groupId } = useOpenRouteParams<{ botId?: string; groupId?: string }>();
  if (path === "/thread") return { botId };
  return path === "/group-thread" ? { groupId } : {};
}
