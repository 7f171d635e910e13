import type {
  ProcedureInput,
  ProcedureName,
  ProcedureOutput,
} from "#contract/catalogue/procedures.ts";
import { captureApiRequestContext } from "../api/request-context.ts";
import { rpc, type RpcOptions } from "../api/rpc.ts";
import { selectedSpaceId } from "../session/space.ts";

/**
 * Calls in a chat's own space, which need not be the selected one and doesn't become it. A context
 * that is given counts more.
 */
export function chatRpc<Name extends ProcedureName>(
  spaceId: string | null | undefined,
  procedure: Name,
  input: ProcedureInput<Name>,
  options?: RpcOptions,
): Promise<ProcedureOutput<Name>>;
export async function chatRpc(
  spaceId: string | null | undefined,
  procedure: string,
  input: unknown,
  options: RpcOptions = {},
): Promise<unknown> {
  if (options.requestContext || !spaceId || spaceId === selectedSpaceId()) {
    return rpc(procedure, input, options);
  }
  const requestContext = await captureApiRequestContext(spaceId);
  return rpc(procedure, input, { ...options, requestContext, skipSpaceAuthRecovery: true });
}
