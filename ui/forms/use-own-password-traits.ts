import { isForeignToPage } from "#client/session/address.ts";
import { noStoredPassword } from "#platform/input/autofill.ts";
import { useSession } from "../hooks/use-session.ts";

/** For the password of the person's account at the server in use. */
export function useOwnPasswordTraits() {
  const { apiBase } = useSession();
  const autoComplete = isForeignToPage(apiBase) ? noStoredPassword : "current-password";
  return { textContentType: "password", autoComplete } as const;
}
