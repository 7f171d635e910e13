import { useState, useSyncExternalStore } from "react";
import { fetchAccountSecurity } from "#client/account/account.ts";
import { isServerReachable, subscribeServerReachable } from "#client/api/reachability.ts";
import { rpc } from "#client/api/rpc.ts";
import {
  type ArchivedChatCounts,
  archivedChatCounts,
  loadAllArchivedChats,
} from "#client/stores/archived-chats.ts";
import { useI18n } from "#i18n/t.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { useOverdue, usePartsShown } from "#ui/hooks/use-parts-shown.ts";
import { ACCOUNT_SETTINGS } from "#ui/settings/settings-target.ts";
import { useApprovalSettings } from "../approvals/use-approval-settings.ts";
import { useArchiveChanges } from "../archive/use-archive-changes.ts";
import { useMe } from "../profile/use-me.ts";
import { usePasskeys } from "../sign-in-methods/passkeys-group.tsx";

/** All that decides which rows the account screen has. */
export function useAccount({ isUsageFirst }: { isUsageFirst: boolean }) {
  const { t } = useI18n();
  const me = useMe();
  const hasUsage = me.data?.commercialMode !== true;
  const usage = useLoad((signal) => rpc("usage/summary", undefined, { signal }), {
    when: "once",
    enabled: me.data !== undefined && hasUsage,
    remember: "usage",
  });
  const security = useLoad(fetchAccountSecurity, { when: "once", remember: "security" });
  const passkeys = usePasskeys();
  const approvals = useApprovalSettings(ACCOUNT_SETTINGS);
  const archived = useLoad<ArchivedChatCounts>(
    async (signal, last = { bots: 0, groups: 0 }) =>
      archivedChatCounts(last, await loadAllArchivedChats(signal)),
    { remember: "archived" },
  );
  useArchiveChanges(archived.reload);

  const needsUsage = isUsageFirst && hasUsage && me.data !== undefined;
  const hasArrived = [
    [me, needsUsage ? usage : me].every(hasSettled),
    [security, passkeys].every(hasSettled),
    approvals.hasSettled,
    hasSettled(archived),
  ];
  const isOverdue = useOverdue();
  const isAway = useServerAway(hasArrived.every(Boolean), isOverdue);
  const [hasFigures, ...others] = hasArrived.map((has) => has || isAway);
  // The first rows do without their figures by then: nobody has to wait for those to sign out.
  const shownParts = usePartsShown([hasFigures || isOverdue, ...others]);
  const failure = isAway ? t("Could not reach the server") : undefined;
  return {
    me: { ...me, error: me.error ?? failure },
    hasUsage,
    usage: { ...usage, error: usage.error ?? failure },
    security,
    passkeys,
    approvals: approvals.hasSettled ? approvals : { ...approvals, loadError: failure ?? null },
    archivedCount: archived.data ? archived.data.bots + archived.data.groups : 0,
    shownParts,
  };
}

/**
 * Calls give up after 8 seconds. On a server that was out of reach before, nobody has to wait that
 * long for "Sign out" and the looks: the page then is at once as it will be after the failures.
 */
function useServerAway(hasArrived: boolean, isOverdue: boolean): boolean {
  const isReachable = useSyncExternalStore(subscribeServerReachable, isServerReachable);
  const [isOver, setOver] = useState(hasArrived);
  if (hasArrived && !isOver) setOver(true); // what is loaded again later shows that it loads
  return isOverdue && !isReachable && !isOver;
}
