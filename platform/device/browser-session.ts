import * as WebBrowser from "expo-web-browser";

/** "success" comes with the address that the sign-in page sent the user back to. */
export interface BrowserSessionResult {
  type: string;
  url?: string;
}

/** Opens a sign-in page and waits until it leads to an address that begins with `callback`. */
export type OpenBrowserSession = (
  address: string,
  callback: string,
) => Promise<BrowserSessionResult>;

export const openBrowserSession: OpenBrowserSession = (address, callback) =>
  WebBrowser.openAuthSessionAsync(address, callback);

export const hasBrowserSession: boolean = true;
