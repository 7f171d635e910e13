import { t } from "#i18n/t.ts";
import { askAlert } from "#platform/controls/alert.tsx";
import { openAddress } from "#platform/device/links.ts";
import { PageBlockedError, requireWebAddress } from "#shared/net/openable.ts";

/**
 * Opens a page that the server names. Any address but an http or https one fails. When an address
 * comes too late for the browser, the person is asked for another press: false means that they
 * don't want the page.
 */
export async function openWebAddress(address: string): Promise<boolean> {
  const page = requireWebAddress(address);
  try {
    await openAddress(page);
  } catch (failure) {
    if (!(failure instanceof PageBlockedError)) throw failure;
    const title = t("Your browser blocked a page");
    const buttons = [{ text: t("Cancel"), style: "cancel" }, { text: t("Open") }] as const;
    if ((await askAlert(title, new URL(page).host, [...buttons])) !== 1) return false;
    await openAddress(page);
  }
  return true;
}
