import { useEffect } from "react";
import { announce } from "#platform/input/announce.ts";

const TYPING_PAUSE_MS = 600;

/** Says what a list that follows one's typing has come to, once the typing pauses. */
export function useAnnouncement(text: string | undefined): void {
  useEffect(() => {
    if (text === undefined) return undefined;
    const timer = setTimeout(() => announce(text), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
}
