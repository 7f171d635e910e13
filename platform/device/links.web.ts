import { isOpenable, PageBlockedError } from "#shared/net/openable.ts";
import type { Links } from "./links.ts";

export type * from "./links.ts";

export const canOpenAddress: Links["canOpenAddress"] = async (address) => isOpenable(address);

export const openAddress: Links["openAddress"] = async (address) => {
  if (!isOpenable(address)) throw new Error("This address can't be opened.");
  if (/^https?:/i.test(address.trim())) openPage(address);
  else location.assign(address);
};

/**
 * With "noopener", `window.open` doesn't tell whether the browser has blocked the page. So the page
 * opens empty, is cut off from the app, and leaves for its address by a link that names no referrer.
 */
function openPage(address: string) {
  const page = window.open("", "_blank");
  if (!page) throw new PageBlockedError();
  page.opener = null;
  const link = page.document.createElement("a");
  link.href = address;
  link.rel = "noreferrer";
  link.click();
}
