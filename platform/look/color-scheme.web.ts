import type { DeviceColorScheme } from "./color-scheme.ts";

export type * from "./color-scheme.ts";

/**
 * Read once, and then kept by its events: Chromium tells nobody of a change that a script has already
 * seen in `matches`, and half of the page would stay in the old colours.
 */
const query = typeof matchMedia === "function" ? matchMedia("(prefers-color-scheme: dark)") : null;
let isDark = query?.matches === true;
query?.addEventListener("change", ({ matches }) => (isDark = matches));

export const deviceColorScheme: DeviceColorScheme = {
  current: () => (isDark ? "dark" : "light"),
  /** The browser's own parts of the page: scroll bars, form controls, the colour behind everything. */
  override(scheme) {
    if (typeof document === "undefined") return;
    document.documentElement.style.colorScheme = scheme === "auto" ? "light dark" : scheme;
  },
  onChange: (listener) => query?.addEventListener("change", listener),
};
