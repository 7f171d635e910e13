import { fetchAccountSecurity } from "#client/account/account.ts";
import { rpc } from "#client/api/rpc.ts";
import {
  type ArchivedChatCounts,
  archivedChatCounts,
  loadAllArchivedChats,
} from "#client/stores/archived-chats.ts";
import { hasSettled, useLoad } from "#ui/hooks/use-load.ts";
import { usePartsShown } from "#ui/hooks/use-parts-shown.ts";
import { ACCOUNT_SETTINGS } from "#ui/settings/settings-target.ts";
import { useApprovalSettings } from "../approvals/use-approval-settings.ts";
import { useArchiveChanges } from "../archive/use-archive-changes.ts";
import { useMe } from "../profile/use-me.ts";
import { usePasskeys } from "../sign-in-methods/passkeys-group.tsx";

/** All that decides which rows the account screen has. */
export function useAccount({ isUsageFirst }: { isUsageFirst: boolean }) {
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

  const needsUsage = isUsageFirst && hasUsage && me.error === undefined;
  const shownParts = usePartsShown([
    [me, needsUsage ? usage : me].every(hasSettled),
    [security, passkeys].every(hasSettled),
    approvals.hasSettled,
    hasSettled(archived),
  ]);
  const archivedCount = archived.data ? archived.data.bots + archived.data.groups : 0;
  return { me, hasUsage, usage, security, passkeys, approvals, archivedCount, shownParts };
}
