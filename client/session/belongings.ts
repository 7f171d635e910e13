/**
 * What belongs to a session but lies in the rooms above this one. `client/account/sign-out.ts` says
 * what that is.
 */
export interface SessionBelongings {
  /** For another person or another server, not for another token of the same person. */
  clearUnsentMessages: () => void;
  /** At every change of the token, in this order. */
  clearCaches: readonly (() => void)[];
  /** After the token of someone who signed out was removed. */
  clearStoredChoices: () => Promise<unknown>;
  liveNotifications: {
    resume: (apiBase: string, token: string, spaceId: string) => Promise<void>;
    stop: (isSessionCleared: boolean) => Promise<void>;
  };
}

const nothing = async () => {};

let belongings: SessionBelongings = {
  clearUnsentMessages: () => {},
  clearCaches: [],
  clearStoredChoices: nothing,
  liveNotifications: { resume: nothing, stop: nothing },
};

export const sessionBelongings = (): SessionBelongings => belongings;

export function registerSessionBelongings(registered: SessionBelongings): void {
  belongings = registered;
}
