import { t } from "#i18n/t.ts";
import { openAddress } from "#platform/device/links.ts";

/** Opens a page that the server names. Any address but an http or https one fails. */
export async function openWebAddress(address: string): Promise<void> {
  if (!/^https?:\/\//i.test(address)) throw new Error(t("Something went wrong. Try again."));
  await openAddress(address);
}
