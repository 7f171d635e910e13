import type { ProcedureInput, ProcedureName, ProcedureOutput } from "#client/api/procedures.ts";
import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc } from "#client/api/rpc.ts";
import { selectedSpaceId } from "#client/session/space.ts";

/** Calls in a chat's own space, which need not be the selected one and doesn't become it. */
export function chatRpc<Name extends ProcedureName>(
  spaceId: string | undefined,
  procedure: Name,
  input: ProcedureInput<Name>,
): Promise<ProcedureOutput<Name>>;
export async function chatRpc(
  spaceId: string | undefined,
  procedure: string,
  input: unknown,
): Promise<unknown> {
  if (!spaceId || spaceId === selectedSpaceId()) return rpc(procedure, input);
  const requestContext = await captureApiRequestContext(spaceId);
  return rpc(procedure, input, { requestContext, skipSpaceAuthRecovery: true });
}
