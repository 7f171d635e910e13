import { noteSession } from "../session/note-session.ts";
import { selectedSpaceId } from "../session/space.ts";
import { type ApiRequestContext, captureApiRequestContext } from "./request-context.ts";

/** Gives the options for the next call. */
export type Place = () => Promise<{ requestContext?: ApiRequestContext }>;

/**
 * Call when an action begins: its calls then go to the space and person of that moment, whatever comes
 * before them. As long as nothing has changed they are ordinary ones. Under a context a refusal would
 * neither lead to the sign-in nor out of a space that was deleted.
 */
export function notePlace(): Place {
  const spaceId = selectedSpaceId();
  const isSameSession = noteSession();
  const context = captureApiRequestContext();
  context.catch(() => {}); // reported by the call that needs it
  return async () => {
    // None is selected after the server has refused a deleted one: it then names another.
    const isHere = isSameSession() && [spaceId, null].includes(selectedSpaceId());
    return isHere ? {} : { requestContext: await context };
  };
}
