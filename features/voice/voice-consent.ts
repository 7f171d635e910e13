import { aiConsentCoalesceKey, type ApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { promptAiConsent } from "#client/consent/prompt.ts";
import { ensureAiDataConsent } from "#shared/account/ai-consent.ts";

/**
 * Recordings don't go through `rpc`, which asks by itself. Fails with `AiConsentBlocked`, also when
 * the person would have to be asked after `questionSignal` has aborted.
 */
export function ensureVoiceConsent(
  botId: string | undefined,
  requestContext: ApiRequestContext,
  signal: AbortSignal,
  questionSignal?: AbortSignal,
): Promise<void> {
  return ensureAiDataConsent({
    uses: ["voice"],
    status: () => rpc("aiConsent/status", { uses: ["voice"], botId }, { requestContext, signal }),
    prompt: async (...question) => !questionSignal?.aborted && promptAiConsent(...question),
    allow: (grant) => rpc("aiConsent/allow", grant, { requestContext, signal }),
    coalesceKey: aiConsentCoalesceKey(requestContext),
  });
}
