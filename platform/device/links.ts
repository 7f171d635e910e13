import { Linking } from "react-native";
import { isOpenable } from "#shared/net/openable.ts";

export interface Links {
  /** Whether `openAddress` would work: an address that may be opened, and a program for it. */
  canOpenAddress(address: string): Promise<boolean>;
  /**
   * Opens the address in the program that the device has for it. Rejects when that fails, in a browser
   * that has blocked the page with a `PageBlockedError`.
   */
  openAddress(address: string): Promise<void>;
}

export const canOpenAddress: Links["canOpenAddress"] = async (address) =>
  isOpenable(address) && Linking.canOpenURL(address);

export const openAddress: Links["openAddress"] = async (address) => {
  if (!isOpenable(address)) throw new Error("This address can't be opened.");
  await Linking.openURL(address);
};
