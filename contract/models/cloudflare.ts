/** Two providers that need the ids of the user's account or gateway to find the model. */

export const CLOUDFLARE_AI_GATEWAY_PROVIDER_ID = "cloudflare-ai-gateway";
export const CLOUDFLARE_WORKERS_AI_PROVIDER_ID = "cloudflare-workers-ai";
export const CLOUDFLARE_AI_GATEWAY_CONFIG_MESSAGE =
  "Cloudflare AI Gateway needs an account ID and a gateway ID.";

export interface CloudflareIds {
  accountId?: string | undefined;
  gatewayId?: string | undefined;
}

export function isCloudflareAiGatewayProvider(provider: string): boolean {
  return provider === CLOUDFLARE_AI_GATEWAY_PROVIDER_ID;
}

export function isCloudflareModelProvider(provider: string): boolean {
  return isCloudflareAiGatewayProvider(provider) || provider === CLOUDFLARE_WORKERS_AI_PROVIDER_ID;
}

/**
 * Surrounding spaces are dropped first, so " acc " gives "acc". What remains must be 1 to 64
 * letters, digits, underscores or hyphens. A missing or blank id becomes "" and fails the pattern.
 */
export function cloudflareGatewayRoutingId(text?: string): string | undefined {
  const id = text?.trim() ?? "";
  return /^[A-Za-z0-9_-]{1,64}$/.test(id) ? id : undefined;
}

/**
 * Both ids or nothing: one unusable id makes the whole result undefined.
 */
export function cloudflareGatewayRouting(
  ids: CloudflareIds,
): { accountId: string; gatewayId: string } | undefined {
  const accountId = cloudflareGatewayRoutingId(ids.accountId);
  const gatewayId = cloudflareGatewayRoutingId(ids.gatewayId);
  return accountId && gatewayId ? { accountId, gatewayId } : undefined;
}

/**
 * Anything but Workers AI gets the gateway's message, so check the provider with
 * isCloudflareModelProvider first.
 */
export function cloudflareModelConfigMessage(provider: string): string {
  return provider === CLOUDFLARE_WORKERS_AI_PROVIDER_ID
    ? "Cloudflare Workers AI needs an account ID."
    : CLOUDFLARE_AI_GATEWAY_CONFIG_MESSAGE;
}

/**
 * Workers AI is found by the account alone, and a gateway id given with it is left out of the
 * result. Undefined means either an unusable id or a provider that isn't one of these two; the
 * caller can't tell which.
 */
export function cloudflareModelRouting({
  provider,
  ...ids
}: CloudflareIds & { provider: string }): { accountId: string; gatewayId?: string } | undefined {
  if (isCloudflareAiGatewayProvider(provider)) return cloudflareGatewayRouting(ids);
  if (provider !== CLOUDFLARE_WORKERS_AI_PROVIDER_ID) return undefined;
  const accountId = cloudflareGatewayRoutingId(ids.accountId);
  return accountId ? { accountId } : undefined;
}
