import { z } from "zod";
import { absoluteUrl, isBareUrl } from "../addresses/urls.ts";
import { NodeKey } from "./node-fields.ts";
import { NodeResourceSchema } from "./node-resource.ts";

/** A client reaches a computer's screen at its node, with a ticket from the server. */

export const SCREEN_DIRECT_PATH = "/screen";
/** The time to open a connection with a new ticket. */
export const SCREEN_DIRECT_ADMISSION_MS = 30_000;
/** An open connection is authorised again this often. */
export const SCREEN_DIRECT_RECHECK_MS = 1000;
export const SCREEN_DIRECT_GRACE_MS = 6000;
/** By this a screen's page says that it can be reached directly. */
export const SCREEN_DIRECT_MARKER = 'name="tovela-screen-transport" content="1"';

function isScreenEndpoint(text: string): boolean {
  const url = absoluteUrl(text);
  return url?.protocol === "wss:" && url.pathname === SCREEN_DIRECT_PATH && isBareUrl(url);
}

export const ScreenDirectEndpointSchema = z
  .string()
  .refine(isScreenEndpoint, "A secure screen endpoint is required");
export type ScreenDirectEndpoint = z.infer<typeof ScreenDirectEndpointSchema>;

const Ticket = z
  .string()
  .min(40)
  .max(8000)
  .regex(/^[A-Za-z0-9_-]+$/);

/** Milliseconds since 1970. */
const Time = z.int().min(1);

export const ScreenDirectDescriptorSchema = z.strictObject({
  version: z.literal(1),
  endpoint: ScreenDirectEndpointSchema,
  ticket: Ticket,
  admitBefore: Time,
});
export type ScreenDirectDescriptor = z.infer<typeof ScreenDirectDescriptorSchema>;

/** What one direct connection may do. */
export const ScreenDirectGrantSchema = z
  .strictObject({
    ...NodeResourceSchema.shape,
    version: z.literal(1),
    /** The grant's own. */
    jti: z.uuid(),
    routeId: z.uuid(),
    botId: z.string().min(1).max(100),
    botGeneration: z.int().min(0),
    computerGeneration: z.int().min(0),
    runtimeInstanceId: NodeKey,
    mode: z.enum(["view", "control", "armed"]),
    controlLeaseId: z.string().max(200).nullable(),
    controlFence: z.int().min(0).nullable(),
    issuedAt: Time,
    admitBefore: Time,
    expiresAt: Time,
  })
  .refine(
    ({ mode, controlLeaseId, controlFence }) =>
      mode === "control"
        ? Boolean(controlLeaseId) && controlFence !== null
        : controlLeaseId === null && controlFence === null,
    "Control alone comes with a lease",
  );
export type ScreenDirectGrant = z.infer<typeof ScreenDirectGrantSchema>;

export const ScreenDirectAuthorizationSchema = z.strictObject({
  ticket: Ticket,
  phase: z.enum(["admit", "recheck"]),
});
export type ScreenDirectAuthorization = z.infer<typeof ScreenDirectAuthorizationSchema>;

/** The first message of a client on its connection. */
export const ScreenDirectAuthenticateSchema = z.strictObject({
  kind: z.literal("authenticate"),
  version: z.literal(1),
  ticket: Ticket,
});
export type ScreenDirectAuthenticate = z.infer<typeof ScreenDirectAuthenticateSchema>;
