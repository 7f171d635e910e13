import { z } from "zod";

/** The ways to sign in that a server offers, read before anyone is signed in. */
export const authCapabilitiesSchema = z.object({
  sso: z
    .object({
      name: z.string().min(1),
      availability: z.enum(["available", "unavailable", "checking"]),
    })
    .nullable(),
  passwordAuth: z.boolean(),
  passwordReset: z.boolean(),
  resetUrl: z.url().nullable(),
  emailCode: z.boolean().optional(),
  passkeyRpId: z.string().min(1).nullish(),
  nativePasskeys: z.object({ ios: z.boolean(), android: z.boolean() }).optional(),
  crispWebsiteId: z.string().min(1).nullish(),
  inviteRequired: z.boolean().optional(),
});
export type AuthCapabilities = z.infer<typeof authCapabilitiesSchema>;

/**
 * What older servers send. Clients try it second; it is strict, so that a broken reply of a newer
 * server isn't taken for one.
 */
export const legacyAuthCapabilitiesSchema = authCapabilitiesSchema
  .omit({ sso: true, passwordAuth: true })
  .strict()
  .transform((reply): AuthCapabilities => ({ ...reply, passwordAuth: true, sso: null }));

const returnPaths = ["/app", "/app?settings=usage", "/admin/", "/integrations/setup"];

/** Where a web sign-in may lead back to: no path from outside can send the user elsewhere. */
export function signInReturnPath(path?: string | null): string {
  return path && isReturnPath(path) ? path : "/app";
}

function isReturnPath(path: string): boolean {
  return (
    returnPaths.includes(path) ||
    /^\/app\/(?:g\/)?[a-zA-Z0-9_-]+$/.test(path) ||
    path.startsWith("/mcp/oauth/callback?")
  );
}
