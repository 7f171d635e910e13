import { useEffect, useState, useSyncExternalStore } from "react";
import { errorText } from "#client/errors/error-text.ts";
import { integrationsCacheScope } from "#client/saved/cache-scope.ts";
import { isSessionCurrent } from "#client/session/note-session.ts";
import { currentApiBase } from "#client/session/server.ts";
import {
  currentReadySessionGeneration,
  currentSessionGeneration,
  subscribeSessionGeneration,
} from "#client/session/session.ts";
import { selectedSpaceId } from "#client/session/space.ts";
import {
  knownVerifiedUserId,
  loadVerifiedIntegrationsScope,
} from "#client/session/verified-scope.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import { isRetryableError } from "#shared/net/failures.ts";

const RETRY_MS = 5000;

interface VerifiedUser {
  /** Another one for another person or server. */
  key: string;
  userId: string;
  /** The session in which this was found out. */
  generation: number;
}

const userOf = (apiBase: string, userId: string): VerifiedUser => ({
  key: JSON.stringify([apiBase, userId]),
  userId,
  generation: currentSessionGeneration(),
});

/** As a rule home has found it out: the chat is then drawn at once, along with its header. */
function knownUser(): VerifiedUser | null {
  const userId = knownVerifiedUserId();
  return userId === null ? null : userOf(currentApiBase(), userId);
}

/** Asks the server only when the device doesn't know. */
async function findUser(apiBase: string): Promise<string> {
  const stored = await loadVerifiedIntegrationsScope();
  const { userId } = stored?.apiBase === apiBase ? stored : await integrationsCacheScope();
  return userId;
}

/** Goes on until it is known who is signed in. Returns what ends it. */
function verifyUser(generation: number, found: (user: VerifiedUser) => void): () => void {
  const apiBase = currentApiBase();
  let isOver = false;
  let hasTold = false;
  let retry: ReturnType<typeof setTimeout>;

  async function verify() {
    const selection = selectedSpaceId();
    try {
      const userId = await findUser(apiBase);
      if (isOver || !isSessionCurrent({ sessionGeneration: generation, apiBase })) return;
      found(userOf(apiBase, userId));
    } catch (error) {
      if (isOver) return;
      if (selectedSpaceId() !== selection) {
        // The route's space was selected meanwhile, and the answer counts for the last one alone.
        await verify();
        return;
      }
      if (!hasTold) showAlert(t("Could not continue"), errorText(error));
      hasTold = true;
      if (isRetryableError(error)) retry = setTimeout(() => void verify(), RETRY_MS);
    }
  }

  void verify();
  return () => {
    isOver = true;
    clearTimeout(retry);
  };
}

const useGeneration = (read: () => number) =>
  useSyncExternalStore(subscribeSessionGeneration, read, read);

/** Who is signed in at the server in use. */
export function useVerifiedUser() {
  const current = useGeneration(currentSessionGeneration);
  const ready = useGeneration(currentReadySessionGeneration);
  const [verified, setVerified] = useState(knownUser);
  const isVerified = verified?.generation === current;
  useEffect(
    () => (current === ready && !isVerified ? verifyUser(current, setVerified) : undefined),
    [current, ready, isVerified],
  );
  return {
    /** The person last known. */
    verified,
    /** Whether that holds for the session of now. */
    isVerified,
    sessionEpoch: ready,
  };
}
