/*
 * Reads the voice catalog, the connections and the status for an account or a space from the query
 * cache, and derives which provider the screen shows. The first load may reuse cached answers;
 * `refetch` may not, because it follows a change. Answers of single changes can be written
 * straight into the cache, where the queries here pick them up.
 */
import { CancelledError } from "@tanstack/react-query";
import { useState } from "react";
import { fetchFresh, queryClient, rpcQuery, writeSaved } from "#client/stores/queries.ts";
import type { VoiceCatalogEntry, VoiceCredential, VoiceStatus } from "#contract/models/voice.ts";
import { useI18n } from "#i18n/t.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useRpcQuery } from "#ui/hooks/use-rpc-query.ts";
import { settingsKey, type SettingsTarget } from "#ui/settings/settings-target.ts";

/** The one that the person chose, else the one that speaks, else the first. */
const providerToShow = (catalog: VoiceCatalogEntry[], ...wishes: (string | null | undefined)[]) =>
  wishes.flatMap((id) => catalog.filter((entry) => entry.id === id))[0] ?? catalog[0];

/** A fetch that a newer one has replaced is no failure. */
function unlessCancelled(failure: unknown) {
  if (!(failure instanceof CancelledError)) throw failure;
}

/** What the server holds of voice providers, and which of them the screen shows: first `wanted`. */
export function useVoiceRecords(target: SettingsTarget, wanted: string | undefined) {
  const { t } = useI18n();
  const { scope } = target;
  const spaceId = target.scope === "space" ? target.spaceId : undefined;
  // `wanted` counts only on the first render; after that `choose` decides.
  const [chosen, choose] = useState(wanted);
  const catalog = useRpcQuery("voice/catalog", undefined, spaceId).data;
  const connections = useRpcQuery("voice/credentials", { scope }, spaceId).data;
  const status = useRpcQuery("voice/status", { scope }, spaceId).data;
  // With "a" chosen and "b" speaking it is "a"; if the catalog has no "a", it is "b".
  const entry = providerToShow(catalog ?? [], chosen, status?.provider);
  const voices = useRpcQuery("voice/voices", { provider: entry?.id, scope }, spaceId).data;
  const connection = connections?.find(({ provider }) => provider === entry?.id);

  const connectionsQuery = () => rpcQuery("voice/credentials", { scope }, spaceId);
  const statusQuery = () => rpcQuery("voice/status", { scope }, spaceId);

  async function fetchAll(preferred: string | undefined, reuse: boolean) {
    // The three don't depend on each other. The voices have to wait, since their provider follows
    // from these answers.
    const [entries, connected, { provider: speaking }] = await Promise.all([
      fetchFresh(queryClient, rpcQuery("voice/catalog", undefined, spaceId), { reuse }),
      fetchFresh(queryClient, connectionsQuery(), { reuse }),
      fetchFresh(queryClient, statusQuery(), { reuse }),
    ]);
    // Worked out from the fresh answers, because the values of the last render may be older.
    const provider = providerToShow(entries, preferred, speaking)?.id;
    // Without a connection no voices are fetched, and the hook returns an empty list for them.
    if (!connected.some((each) => each.provider === provider)) return;
    await fetchFresh(queryClient, rpcQuery("voice/voices", { provider, scope }, spaceId), {
      reuse,
    });
  }

  const load = useLoad(() => fetchAll(chosen, true).catch(unlessCancelled), {
    key: settingsKey(target),
    fallback: t("Could not load voice settings"),
  });

  return {
    load: { ...load, data: catalog && connections && status },
    catalog: catalog ?? [],
    connections: connections ?? [],
    status,
    entry,
    connection,
    voices: (connection && voices) ?? [],
    choose,
    /** After a change: a fetch that began before it may have read the old records. */
    async refetch(provider: string) {
      // Chosen before the fetch, so the screen already shows this provider while its records are
      // on their way.
      choose(provider);
      await fetchAll(provider, false).catch(unlessCancelled);
      // An earlier load error belongs to `load`, which this fetch doesn't touch, so that load is
      // run again.
      if (load.error !== undefined) load.retry();
    },
    showStatus: (saved: VoiceStatus) => writeSaved(queryClient, statusQuery().queryKey, saved),
    // Replaces the entry with the same id. An unknown id is not added, and a list that was never
    // loaded stays undefined.
    showConnection: (saved: VoiceCredential) =>
      writeSaved<VoiceCredential[]>(queryClient, connectionsQuery().queryKey, (list) =>
        list?.map((each) => (each.id === saved.id ? saved : each)),
      ),
  };
}
