import type { PasskeyAuthenticator } from "./passkeys.ts";

export type * from "./passkeys.ts";

/** The server's challenge travels in a cookie that a page can neither read nor send. */
export const passkeyAuthenticator = (): PasskeyAuthenticator | null => null;
