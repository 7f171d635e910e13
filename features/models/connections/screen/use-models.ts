import { CancelledError } from "@tanstack/react-query";
import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useRef, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { errorText } from "#client/errors/error-text.ts";
import { integrationsCacheScope } from "#client/saved/cache-scope.ts";
import { fetchFresh, queryClient, rpcQuery } from "#client/stores/queries.ts";
import type { ModelCredential } from "#contract/models/connections.ts";
import { t } from "#i18n/t.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useRpcQuery } from "#ui/hooks/use-rpc-query.ts";
import { querySpace, type SettingsTarget } from "#ui/settings/settings-target.ts";
import { createModelFlows } from "../model-flows.ts";

/** Answers with the text of a failure, if there is one to tell. */
const fetchModels = (spaceId: string | undefined, reuse: boolean) =>
  Promise.all([
    fetchFresh(queryClient, rpcQuery("models/list", undefined, spaceId), { reuse }),
    fetchFresh(queryClient, rpcQuery("models/credentials", undefined, spaceId), { reuse }),
  ]).then(
    () => undefined,
    (failure: unknown) =>
      failure instanceof CancelledError
        ? undefined
        : errorText(failure, t("Could not load model settings")),
  );

const disconnectFailed = () => t("Could not disconnect this provider");

/** The catalogue and the connections, from the query cache, and whose they are. It keeps its first target. */
export function useModels(target: SettingsTarget) {
  const spaceId = querySpace(target);
  const owner = useLoad(integrationsCacheScope, { when: "once" });
  const catalog = useRpcQuery("models/list", undefined, spaceId).data;
  const credentials = useRpcQuery("models/credentials", undefined, spaceId).data;
  const [error, setError] = useState<string>();
  const disconnecting = useAction();
  const [flows] = useState(() => createModelFlows(target));
  useEffect(() => flows.close, [flows]);

  // Not `useLoad`: a pick is saved while the picker still has the focus, and must refresh all the same.
  const refresh = useCallback(
    (reuse = false) => fetchModels(spaceId, reuse).then(setError),
    [spaceId],
  );
  const isFirstFocus = useRef(true);
  useFocusEffect(
    useCallback(() => {
      if (!flows.takeReturnFromPicker()) void refresh(isFirstFocus.current);
      isFirstFocus.current = false;
    }, [flows, refresh]),
  );

  const disconnect = ({ provider, id }: ModelCredential) =>
    disconnecting.run(
      () => rpc("models/disconnect", { provider, credentialId: id }).finally(refresh),
      { fallback: disconnectFailed() },
    );

  function retry() {
    setError(undefined);
    owner.retry();
    void refresh();
  }

  // Another screen may have cached one of the lists, and no connection must seem missing meanwhile.
  const data =
    owner.data && catalog && credentials ? { owner: owner.data, catalog, credentials } : undefined;
  return {
    load: { data, error: error ?? owner.error, retry },
    refresh,
    flows,
    disconnecting,
    disconnect,
  };
}
