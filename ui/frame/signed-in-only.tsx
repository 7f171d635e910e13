import { useIsFocused } from "expo-router";
import { type ReactNode, useEffect, useState } from "react";
import { currentSessionGeneration, loadSessionToken } from "#client/session/session.ts";
import { useSettledSession } from "../hooks/use-settled-session.ts";
import { leadToSignIn } from "./sign-in-routes.ts";

/** Home looks for the token itself, while it loads the inbox. */
const unguarded = new Set(["sign-in", "server", "index"]);

/** The session in which a token was last seen: later screens of it render without a wait. */
let signedInGeneration: number | undefined;

/** Around each screen of the root stack. Opened without a token, it leads to the sign-in. */
export function SignedInOnly({ route, children }: { route: string; children: ReactNode }) {
  const isFocused = useIsFocused();
  const generation = useSettledSession();
  const [isOpen, setOpen] = useState(
    () => unguarded.has(route) || signedInGeneration === currentSessionGeneration(),
  );

  useEffect(() => {
    if (isOpen || generation === undefined) return undefined;
    let isOver = false;
    async function check() {
      const token = await loadSessionToken();
      if (isOver) return;
      if (token) {
        signedInGeneration = generation;
        setOpen(true);
      } else if (isFocused) {
        leadToSignIn();
      }
    }
    void check();
    return () => {
      isOver = true;
    };
  }, [isOpen, generation, isFocused]);

  return isOpen ? children : null;
}
