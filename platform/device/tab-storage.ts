import { secureStore } from "#platform/device/secure-store.ts";
import type { PageStorage } from "./page-storage.ts";

/**
 * Outlasts a page that the browser loads anew, and is gone with its tab. A phone has no tabs: there it
 * outlasts the app, so whatever is kept has to say until when it holds.
 */
export const tabStorage: PageStorage = {
  getItem(key) {
    try {
      return secureStore.readNow(key);
    } catch {
      return null;
    }
  },
  setItem(key, value) {
    try {
      secureStore.writeNow(key, value);
    } catch {} // the app goes on without
  },
  removeItem: (key) => void secureStore.remove(key).catch(() => {}),
};
