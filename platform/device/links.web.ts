import type { Links } from "./links.ts";
import { isOpenable } from "#shared/net/openable.ts";

export type * from "./links.ts";

export const canOpenAddress: Links["canOpenAddress"] = async (address) => isOpenable(address);

export const openAddress: Links["openAddress"] = async (address) => {
  if (!isOpenable(address)) throw new Error("This address can't be opened.");
  if (/^https?:/i.test(address.trim())) window.open(address, "_blank", "noopener,noreferrer");
  else location.assign(address);
};
