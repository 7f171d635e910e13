import type {
  ProcedureInput,
  ProcedureName,
  ProcedureOutput,
} from "#contract/catalogue/procedures.ts";
import {
  aiConsentTarget,
  aiDataUsesForProcedure,
  ensureAiDataConsent,
} from "#shared/account/ai-consent.ts";
import { isServerUnreachable } from "#shared/net/failures.ts";
import { promptAiConsent } from "../consent/prompt.ts";
import { currentApiBase } from "../session/server.ts";
import { currentSessionGeneration } from "../session/session.ts";
import { syncMobileAvatarSession } from "../thread/activity-feed.ts";
import { callSignal } from "./call-signal.ts";
import { exchange } from "./exchange.ts";
import { isMomentCurrent, noteMoment } from "./moment.ts";
import { noteServerReachable } from "./reachability.ts";
import {
  aiConsentCoalesceKey,
  type ApiRequestContext,
  captureApiRequestContext,
} from "./request-context.ts";

export interface RpcOptions {
  /** Calls under a context concern the server, person and space of the moment it was captured. */
  requestContext?: ApiRequestContext;
  /** 8 seconds when not given; null waits for ever. */
  timeoutMs?: number | null;
  signal?: AbortSignal;
  /** Once it aborts, the person isn't asked for a consent any more. The call itself goes on. */
  questionSignal?: AbortSignal;
  /** A space that the server refuses stays selected. */
  skipSpaceAuthRecovery?: boolean;
}

/** The input may be left out where the procedure can do without. */
type Rest<Input> = {} extends Input
  ? [input?: Input, options?: RpcOptions]
  : undefined extends Input
    ? [input?: Input, options?: RpcOptions]
    : [input: Input, options?: RpcOptions];

/** Any text that is known only at run time, but no misspelt name. */
type KnownName<Name extends string> = Name extends ProcedureName
  ? Name
  : string extends Name
    ? string
    : ProcedureName;

/**
 * Asks the server to do something. Fails with an `HttpError` when the server refuses, with
 * `AiConsentBlocked` when the person does, and else with a text that can be shown.
 */
export function rpc<Name extends string>(
  procedure: KnownName<Name>,
  ...inputAndOptions: Rest<ProcedureInput<Name>>
): Promise<ProcedureOutput<Name>>;
export async function rpc(
  procedure: ProcedureName,
  input: unknown = {},
  options: RpcOptions = {},
): Promise<unknown> {
  syncMobileAvatarSession(currentApiBase(), currentSessionGeneration());
  const moment = noteMoment(procedure, options.requestContext);
  const context = await consentedContext(procedure, input, options);
  // Only now: the time that a person takes to answer doesn't count.
  const { signal, dispose } = callSignal(options);
  try {
    return await exchange({
      procedure,
      input,
      context,
      moment,
      signal,
      isPinned: options.requestContext !== undefined,
      mayLeaveSpace: !options.skipSpaceAuthRecovery,
    });
  } catch (error) {
    if (isMomentCurrent(moment) && isServerUnreachable(error)) noteServerReachable(false);
    throw error;
  } finally {
    dispose();
  }
}

/**
 * Some calls disclose data to AI services, which the person has to have allowed. Question, answer
 * and call then go out under one context, so that all concern the same server and person.
 */
async function consentedContext(procedure: ProcedureName, input: unknown, options: RpcOptions) {
  const { requestContext: given, signal, questionSignal } = options;
  const uses = aiDataUsesForProcedure(procedure, input);
  if (uses.length === 0) return given;
  const requestContext = given ?? (await captureApiRequestContext());
  const target = aiConsentTarget(input);
  const { settingsScope } = target;
  // Whoever has left while the status was read would not know what the question is about.
  const mayAsk = () => !signal?.aborted && !questionSignal?.aborted;
  await ensureAiDataConsent({
    uses,
    status: () => rpc("aiConsent/status", { uses, ...target }, { requestContext }),
    prompt: async (...question) => mayAsk() && promptAiConsent(...question),
    allow: (grant) =>
      rpc(
        "aiConsent/allow",
        { ...grant, ...(settingsScope && { settingsScope }) },
        { requestContext },
      ),
    coalesceKey: aiConsentCoalesceKey(requestContext),
  });
  return requestContext;
}
