import { openAddress } from "#platform/device/links.ts";
import { requireWebAddress } from "#shared/net/openable.ts";

/** Opens a page that the server names. Any address but an http or https one fails. */
export async function openWebAddress(address: string): Promise<void> {
  await openAddress(requireWebAddress(address));
}
