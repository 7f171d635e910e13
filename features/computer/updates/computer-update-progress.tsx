import { usePathname } from "expo-router";
import { useEffect, useSyncExternalStore } from "react";
import { loadSessionToken } from "#client/session/session.ts";
import { later, Nothing } from "#ui/frame/later.tsx";
import { useSettledSession } from "#ui/hooks/use-settled-session.ts";
import { computerUpdates } from "./computer-updates.ts";

/** Most people never see a job, so only the polling is in the start-up script. */
const Pills = later(async () => (await import("./update-pills.tsx")).UpdatePills, Nothing);

/** Shows over every screen how the updates and recoveries of computers are going. */
export function ComputerUpdateProgress() {
  const session = useSettledSession();
  const isSigningIn = usePathname() === "/sign-in";
  return isSigningIn || session === undefined ? null : <Watch key={session} />;
}

function Watch() {
  const snapshot = useSyncExternalStore(computerUpdates.subscribe, computerUpdates.getSnapshot);
  useEffect(() => {
    let isOver = false;
    let stop: (() => void) | undefined;
    async function begin() {
      // Without a token the server's 401 would lead from the server screen to the sign-in.
      if ((await loadSessionToken()) && !isOver) stop = computerUpdates.watch();
    }
    void begin();
    return () => {
      isOver = true;
      stop?.();
    };
  }, []);
  return snapshot.updates.length > 0 ? <Pills {...snapshot} /> : null;
}
