import { captureApiRequestContext } from "#client/api/request-context.ts";
import { rpc, type RpcOptions } from "#client/api/rpc.ts";

/** What a settings screen changes: the account, or one space. */
export type SettingsTarget = { scope: "account" } | { scope: "space"; spaceId: string };

export const ACCOUNT_SETTINGS: SettingsTarget = { scope: "account" };

/** Takes the route's parameter as it comes. */
export const settingsTarget = (spaceId?: unknown): SettingsTarget =>
  typeof spaceId === "string" && spaceId ? { scope: "space", spaceId } : ACCOUNT_SETTINGS;

/** The `key` for `useLoad`. */
export const settingsKey = (target: SettingsTarget): string =>
  target.scope === "space" ? `space:${target.spaceId}` : "account";

/** The space for `rpcQuery`. Without one it takes the selected space. */
export const querySpace = (target: SettingsTarget): string | undefined =>
  target.scope === "space" ? target.spaceId : undefined;

export type SettingsRpc = <Name extends string>(
  ...call: Parameters<typeof rpc<Name>>
) => ReturnType<typeof rpc<Name>>;

/** Calls of a space's screen go to that space, whatever the user selects meanwhile. */
export function settingsRpc(target: SettingsTarget): SettingsRpc {
  if (target.scope === "account") return rpc;
  const { spaceId } = target;
  function spaceRpc<Name extends string>(
    ...call: Parameters<typeof rpc<Name>>
  ): ReturnType<typeof rpc<Name>>;
  async function spaceRpc(
    procedure: string,
    input?: unknown,
    options?: RpcOptions,
  ): Promise<unknown> {
    const requestContext = await captureApiRequestContext(spaceId);
    return rpc(procedure, input, { ...options, requestContext });
  }
  return spaceRpc;
}
