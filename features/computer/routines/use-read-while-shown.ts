import { useIsFocused } from "expo-router";
import { loadSessionToken } from "#client/session/session.ts";
import { useInSpace } from "#ui/hooks/leaving.ts";
import { useForegroundPoll } from "#ui/hooks/use-foreground-poll.ts";

/**
 * Reads whenever the screen comes into view or `id` changes, and from then on at each interval, if
 * one is given. Without an id it reads nothing.
 */
export function useReadWhileShown(
  id: string,
  read: () => Promise<unknown>,
  intervalMs?: number,
): void {
  const isFocused = useIsFocused();
  const isInSpace = useInSpace();
  const readInSession = async () => (await loadSessionToken()) !== "" && read();
  useForegroundPoll(readInSession, intervalMs, isFocused && isInSpace && id !== "", id);
}
