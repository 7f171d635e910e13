import { z } from "zod";
import { ipVersion, isNonPublicAddress } from "../addresses/hosts.ts";
import { HexDigest } from "./node-fields.ts";

/** A node serves the screens of its computers under a public name of its own. */

const IngressHostname = z
  .string()
  .regex(
    /^(?=.{1,253}$)[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?(?:\.[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?)+$/,
  );

export const NodeScreenIngressConfigSchema = z
  .strictObject({
    version: z.literal(1),
    /** The names of the nodes are formed under it. */
    baseDomain: IngressHostname,
    autoEnroll: z.boolean().default(false),
    dns: z.strictObject({
      provider: z.literal("cloudflare"),
      zoneId: z.string().regex(/^[a-f0-9]{32}$/),
      zoneName: IngressHostname,
      apiToken: z.string().min(20).max(4096),
    }),
    /** For the authority that issues the certificates. */
    acmeEmail: z.email().optional(),
  })
  .refine(
    ({ baseDomain, dns }) => baseDomain.endsWith(`.${dns.zoneName}`),
    "The base domain must lie inside the DNS zone",
  );
export type NodeScreenIngressConfig = z.infer<typeof NodeScreenIngressConfigSchema>;

export const NodeScreenIngressStageSchema = z.enum([
  "pending",
  "dns_pending",
  "awaiting_tls",
  "verifying",
  "ready",
  "degraded",
  "disabled",
  "needs_bootstrap_repair",
  "manual_review",
  "install_result_unknown",
]);
export type NodeScreenIngressStage = z.infer<typeof NodeScreenIngressStageSchema>;

export const NodeScreenIngressErrorSchema = z.enum([
  "invalid_config",
  "unsupported_address",
  "dns_unavailable",
  "dns_conflict",
  "dns_unknown_result",
  "http_challenge_unreachable",
  "tls_unavailable",
  "ws_unavailable",
  "node_unavailable",
  "installer_incomplete",
  "certificate_failed",
  "manual_review_required",
]);
export type NodeScreenIngressError = z.infer<typeof NodeScreenIngressErrorSchema>;

const Capacity = z.int().min(1);

/** What the installer on a node reports when it is done. */
export const NodeScreenIngressInstallReceiptSchema = z.strictObject({
  version: z.literal(1),
  core: z.strictObject({
    status: z.literal("ready"),
    capacity: z.object({ cpuMillis: Capacity, memoryMib: Capacity, storageMib: Capacity }),
  }),
  ingress: z.discriminatedUnion("status", [
    z.object({ status: z.literal("prepared"), version: z.literal(1), hostname: IngressHostname }),
    z.object({ status: z.literal("pending"), errorCode: NodeScreenIngressErrorSchema }),
    z.object({
      status: z.literal("needs_bootstrap_repair"),
      errorCode: NodeScreenIngressErrorSchema,
    }),
  ]),
});
export type NodeScreenIngressInstallReceipt = z.infer<typeof NodeScreenIngressInstallReceiptSchema>;

/** Asks for the certificate of a node's name. */
export const NodeScreenCertificateIssueSchema = z.strictObject({
  version: z.literal(1),
  attemptId: z.uuid(),
  hostname: IngressHostname,
  generation: z.int().min(1),
  challengeDigest: HexDigest,
});
export type NodeScreenCertificateIssue = z.infer<typeof NodeScreenCertificateIssueSchema>;

export const NodeScreenCertificatePermitSchema = z.strictObject({
  version: z.literal(1),
  attemptId: z.uuid(),
  expiresAt: z.int(),
});
export type NodeScreenCertificatePermit = z.infer<typeof NodeScreenCertificatePermitSchema>;

/** The public name of a node. Throws when it can't be one. */
export function screenIngressHostname(nodeIdentity: string, baseDomain: string): string {
  if (!/^[a-f0-9-]{36}$/.test(nodeIdentity)) {
    throw new Error("Invalid node identity for ingress");
  }
  return IngressHostname.parse(`${nodeIdentity}.${baseDomain}`);
}

const PublicIpv4 = z
  .string()
  .refine(
    (address) => ipVersion(address) === 4 && !isNonPublicAddress(address),
    "A public IPv4 address is required",
  );

/** The address as it is. Throws unless the whole internet can reach it. */
export function screenIngressPublicIpv4(address: string): string {
  return PublicIpv4.parse(address);
}
