import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent, useSyncExternalStore } from "react";
import type { Place } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { registerSessionDiskCache } from "#client/session/session.ts";
import type { Connection } from "#contract/tools/connections.ts";
import { useI18n } from "#i18n/t.ts";
import { catalogItemAccounts, catalogItemKey } from "#shared/integrations/catalog-accounts.ts";
import { createStore } from "#shared/state/store.ts";
import { leaveScreen } from "#ui/frame/leave-screen.ts";
import { useApps } from "./use-apps.ts";

export type AppState = ReturnType<typeof useApp>;

/** By account, the labels that the server doesn't have. One that it refused waits for its person. */
const typedLabels = createStore<Readonly<Record<string, string>>>({});
registerSessionDiskCache(() => typedLabels.set({}));

function typeLabel({ id }: Connection, label: string | undefined) {
  const { [id]: _, ...others } = typedLabels.read();
  typedLabels.set(label === undefined ? others : { ...others, [id]: label });
}

const renameMarker = ({ id }: Connection) => `rename:${id}`;
const UNINSTALL = "uninstall";

/** One app with its accounts, and what can be done with them. */
export function useApp(appKey: string) {
  const { t } = useI18n();
  const { snapshot, actions, connections, connect } = useApps();
  const { run, isBusy } = actions;
  const labels = useSyncExternalStore(typedLabels.subscribe, typedLabels.read);
  const app = snapshot.data?.catalog.find((each) => catalogItemKey(each) === appKey);
  const accounts = app ? catalogItemAccounts(connections, app) : [];

  async function revoke(account: Connection, place: Place) {
    await rpc("connections/revoke", { connectionId: account.id }, await place());
    snapshot.updateAccount({ ...account, status: "revoked" });
  }

  const revokeAccount = (account: Connection) =>
    run(account.id, t("Could not revoke connection"), async ({ place }) => {
      await revoke(account, place);
      await snapshot.reload();
    });

  const uninstall = () =>
    run(UNINSTALL, t("Could not revoke connection"), async ({ hasFocus, place }) => {
      async function revokeAll() {
        for (const account of accounts) await revoke(account, place);
      }
      // Also after a failure: a revocation may have been stored although its answer got lost.
      if (accounts.length > 0) await revokeAll().finally(snapshot.reload);
      if (hasFocus()) leaveScreen();
    });

  async function saveLabel(account: Connection) {
    const typed = typedLabels.read()[account.id];
    if (typed === undefined || isBusy(renameMarker(account))) return;
    const displayName = typed.trim();
    typeLabel(account, displayName);
    if (displayName === account.displayName) typeLabel(account, undefined);
    if (displayName === "" || displayName === account.displayName) return;
    await run(renameMarker(account), t("Could not rename connection"), async ({ place }) => {
      const input = { connectionId: account.id, displayName };
      const renamed = await rpc("connections/rename", input, await place());
      snapshot.updateAccount(renamed);
      if (typedLabels.read()[account.id] === displayName) typeLabel(account, undefined);
    });
  }

  // On a phone a press leaves the focus in the field, so the last label may not be saved yet.
  const saveLabels = useEffectEvent(() => {
    for (const account of accounts) {
      void saveLabel(account);
      if (typedLabels.read()[account.id] === "") typeLabel(account, undefined);
    }
  });
  const isOpen = useIsFocused();
  useEffect(() => (isOpen ? () => saveLabels() : undefined), [isOpen]);

  return {
    app,
    accounts,
    snapshot,
    error: actions.error ?? snapshot.error,
    retry() {
      actions.clearError();
      snapshot.retry();
    },
    isBusy,
    isConnecting: isBusy(appKey),
    isUninstalling: isBusy(UNINSTALL),
    connect,
    revokeAccount,
    uninstall,
    labelOf: ({ id, displayName }: Connection) => labels[id] ?? displayName,
    typeLabel,
    saveLabel,
  };
}
