/*
 * Keeps voice connections in a store table and their keys in memory, joined by the connection's
 * id. A caller and scope are first resolved to an owner, and that owner's rows are then searched.
 * Connecting a provider makes it the owner's default, and the default is what the key lookup and
 * the status report go by.
 */
import { randomUUID } from "node:crypto";
import type { VoiceCredential, VoiceStatus } from "#contract/models/voice.ts";
import type { SettingsScope } from "#contract/primitives.ts";
import type { Context } from "../context.ts";
import type { SettingsScopes } from "../settings-scopes.ts";
import type { Store } from "../store.ts";

export const voiceCatalog = [
  { id: "example-voice", name: "Example Voices", description: "Takes any key.", transcribe: true },
  { id: "fish-audio", name: "Fish Audio", description: "Takes any key.", transcribe: false },
  {
    id: "openai-compatible",
    name: "Self-hosted",
    description: "Takes any address.",
    transcribe: true,
  },
];

export const voices = [
  { id: "alto", label: "Alto" },
  { id: "tenor", label: "Tenor" },
  { id: "bass", label: "Bass" },
];

/**
 * Connections of different owners share one table, so reads have to filter by this field.
 */
type Connection = VoiceCredential & { owner: string };

export type VoiceProviders = ReturnType<typeof createVoiceProviders>;

/** The voice providers that people have connected. The one connected or chosen last speaks. */
export function createVoiceProviders(store: Store, scopes: SettingsScopes, managed: boolean) {
  const table = store.table<Connection>("voice-connections");
  /** By connection. Never written to disk: after a restart every key counts as a good one. */
  const keys = new Map<string, string>();

  const ownedBy = (owner: string) => table.list().filter((each) => each.owner === owner);
  const list = (caller: Context, scope?: SettingsScope) =>
    ownedBy(scopes.ownerOf(caller, "voice", scope));

  /** Without a provider, the one that speaks. */
  const find = (caller: Context, scope?: SettingsScope, provider?: string) =>
    list(caller, scope).find((each) => (provider ? each.provider === provider : each.isDefault));

  // Row and key go together, or the key would stay in memory with no connection to use it.
  function remove({ id }: Connection) {
    table.remove(id);
    keys.delete(id);
  }

  function saveAsDefault(connection: Connection) {
    return store.together(() => {
      // Clearing comes first because the connection may itself be among these rows. With A as
      // default and B chosen, both are cleared and then B is set; the other way round, B would
      // lose its flag again.
      for (const other of ownedBy(connection.owner)) table.save({ ...other, isDefault: false });
      return table.save({ ...connection, isDefault: true });
    });
  }

  // The filter in ownedBy makes a new array, so removing rows doesn't disturb the loop.
  scopes.onOverrideEnd("voice", (owner) => ownedBy(owner).forEach(remove));

  return {
    list,
    find,
    remove,
    // Leaves the flags of the owner's other connections as they are, unlike saveAsDefault.
    save: (connection: Connection) => table.save(connection),
    saveAsDefault,
    keyInUse: (caller: Context, scope?: SettingsScope) => keys.get(find(caller, scope)?.id ?? ""),
    connect(
      caller: Context,
      scope: SettingsScope | undefined,
      apiKey: string,
      settings: Omit<VoiceCredential, "id" | "hasKey" | "isDefault">,
    ) {
      // Connecting a provider again keeps its id, so the new key takes the place of the old one.
      // Another provider gets an id of its own.
      const id = find(caller, scope, settings.provider)?.id ?? randomUUID();
      const owner = scopes.ownerOf(caller, "voice", scope);
      keys.set(id, apiKey);
      // This flag is stored with the row while the key is not, so after a restart it can be true
      // with no key in memory.
      return saveAsDefault({ ...settings, id, owner, hasKey: apiKey !== "", isDefault: true });
    },
    status(caller: Context, scope?: SettingsScope): VoiceStatus {
      const connection = find(caller, scope);
      // A managed server is ready even without a connection; provider is then null and transcribe
      // false, though transcription is true.
      const ready = managed || connection !== undefined;
      return {
        ...(managed && { managed, realtime: true, transcription: true }),
        configured: ready,
        ready,
        transcribe: connection?.transcribe ?? false,
        provider: connection?.provider ?? null,
        voiceId: connection?.voiceId ?? "",
      };
    },
  };
}
