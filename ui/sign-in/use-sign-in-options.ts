/*
 * Loads what a server offers for signing in, and whether passkeys can be used with it. Both hooks
 * tie an answer to what was asked, so a late or outdated one is not shown.
 */
import { useEffect, useState } from "react";
import { passwordResetCapabilities } from "#client/account/sign-in.ts";
import type { AuthCapabilities } from "#contract/account/sign-in.ts";
import { passkeysAvailable } from "./passkeys.ts";

interface Answer {
  question: string;
  options?: AuthCapabilities;
}

/** The ways to sign in at a server. Missing while they load and after a failure. */
export function useSignInOptions(server: string) {
  const [attempt, setAttempt] = useState(0);
  const [answer, setAnswer] = useState<Answer>();
  // A retry changes the number and another server the rest, as from "0 a" to "1 a"; either one
  // runs the effect again.
  const question = `${attempt} ${server}`;

  useEffect(() => {
    let isCurrent = true;
    const take = (options?: AuthCapabilities) => {
      if (isCurrent) setAnswer({ question, options });
    };
    // A failure is stored as an answer without options, which tells it apart from still loading.
    passwordResetCapabilities().then(take, () => take());
    return () => {
      isCurrent = false;
    };
  }, [question]);

  const current = answer?.question === question ? answer : undefined;
  return {
    options: current?.options,
    hasFailed: current !== undefined && !current.options,
    retry: () => setAttempt((last) => last + 1),
  };
}

export function usePasskeysOffered(options: AuthCapabilities | undefined): boolean {
  const [usable, setUsable] = useState<AuthCapabilities>();

  useEffect(() => {
    let isCurrent = true;
    const take = (available: boolean) => {
      if (isCurrent && available) setUsable(options);
    };
    void passkeysAvailable(options).then(take);
    return () => {
      isCurrent = false;
    };
  }, [options]);

  // Compared by identity, so newly loaded options offer no passkey until they have been checked
  // themselves.
  return options !== undefined && usable === options;
}
