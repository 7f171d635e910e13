/*
 * Narrows the connections to those of one provider, puts the default first and the rest by rank,
 * then looks for one whose own model is the one asked for. For a compatible server the result of
 * that search is only a preference: `selectCompatibleModelCredential` gets it together with the
 * provider's other connections and has the last word.
 */
import { selectCompatibleModelCredential } from "#contract/models/compatible-servers.ts";
import {
  type ModelCredential,
  OPENAI_COMPATIBLE_PROVIDER_ID,
} from "#contract/models/connections.ts";

/**
 * No rank sorts behind any real one: ranks 2, none and 0 end up as 0, 2, none.
 */
const rankOf = ({ preferenceRank }: ModelCredential) => preferenceRank ?? Number.MAX_SAFE_INTEGER;

const byPreference = (one: ModelCredential, other: ModelCredential) =>
  one.isDefault === other.isDefault ? rankOf(one) - rankOf(other) : one.isDefault ? -1 : 1;

const asCandidate = (credential: ModelCredential) => ({
  credential,
  defaultModel: credential.modelId,
  enabledModelIds: credential.enabledModelIds,
});

/** The connection that serves a model. */
export function credentialForModel(
  credentials: readonly ModelCredential[],
  provider: string | null | undefined,
  modelId: string | null | undefined,
): ModelCredential | undefined {
  if (!provider || !modelId) return undefined;
  const own = credentials.filter((each) => each.provider === provider);
  const ordered = own.toSorted(byPreference);
  const exact = ordered.find((each) => each.modelId === modelId);
  if (provider !== OPENAI_COMPATIBLE_PROVIDER_ID) {
    return exact ?? own.find((each) => each.enabledModelIds?.includes(modelId));
  }
  const preferred =
    exact ??
    ordered.find(
      (each) => each.isDefault || each.preferenceRank != null || Boolean(each.modelId),
    ) ??
    own[0];
  // Reached only when the provider has no connection, since `own[0]` is the last resort.
  if (!preferred) return undefined;
  return selectCompatibleModelCredential(asCandidate(preferred), own.map(asCandidate), modelId)
    ?.credential;
}
