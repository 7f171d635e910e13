import type { PageStorage } from "./page-storage.ts";

/** Outlasts a page that the browser loads anew, and is gone with its tab. A phone has neither. */
export const tabStorage: PageStorage = {
  getItem: () => null,
  setItem() {},
  removeItem() {},
};
