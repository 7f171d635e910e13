import { notePlace } from "#client/api/note-place.ts";
import { rpc } from "#client/api/rpc.ts";
import { openWebAddress } from "#client/consent/open-web-address.ts";
import { noteSession } from "#client/session/note-session.ts";
import {
  type ConnectResult,
  waitForConnection,
} from "#shared/integrations/connect-catalog-item.ts";
import { type AppConnectBlock, appConnectedInput } from "#shared/tools/app-connections.ts";

/** About two minutes. */
const ATTEMPTS = 60;

export interface AppRequest {
  botId: string;
  threadId: string;
  messageId: string;
  block: AppConnectBlock;
}

/**
 * Has the user sign in to an app, and then tells the bot that asked for it. It rejects when a step
 * fails, unless it was cancelled or the session has changed.
 */
export async function authorizeApp(
  { botId, threadId, messageId, block }: AppRequest,
  signal: AbortSignal,
): Promise<ConnectResult["status"]> {
  // Before the sign-in is done, the person may open a chat of another space on top of this one.
  const place = notePlace();
  const isSameSession = noteSession();
  const isCurrent = () => !signal.aborted && isSameSession();
  const { connectorId, provider, name } = block;
  try {
    const input = { connectorId, provider, displayName: name };
    const { connectionId, authorizationUrl } = await rpc("connections/begin", input, { signal });
    if (!isCurrent()) return "aborted";
    if (authorizationUrl && !(await openWebAddress(authorizationUrl))) return "aborted";
    const { status } = await waitForConnection(
      connectionId,
      async (connection) => rpc("connections/complete", connection, { ...(await place()), signal }),
      { signal, isCurrent, attempts: ATTEMPTS },
    );
    if (status === "connected") {
      const connected = appConnectedInput(botId, threadId, block, messageId);
      await rpc("onboarding/appConnected", connected, await place());
    }
    return status;
  } catch (failure) {
    if (isCurrent()) throw failure;
    return "aborted";
  }
}
