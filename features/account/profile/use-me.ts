import { useSyncExternalStore } from "react";
import { rpc } from "#client/api/rpc.ts";
import { knownMe, subscribeKnownMe } from "#client/session/known-me.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

export type SignedInPerson = ReturnType<typeof useMe>;

/** What is known of the person stands there at once, and the server is asked once more. */
export function useMe() {
  const known = useSyncExternalStore(subscribeKnownMe, knownMe);
  const { data, error, reload } = useLoad((signal) => rpc("me", undefined, { signal }), {
    when: "once",
  });
  // A changed password makes the device forget who it is, and this screen lies below that one.
  return { data: known ?? data, error, reload };
}
