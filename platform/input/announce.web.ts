import type { Announce } from "./announce.ts";

export type * from "./announce.ts";

const unseen = "position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)";

export const announce: Announce = (text) => {
  const region = document.createElement("div");
  region.setAttribute("aria-live", "polite");
  region.style.cssText = unseen;
  document.body.append(region);
  // Screen readers tell only what changes in a region that they have already seen.
  setTimeout(() => region.append(text), 100);
  setTimeout(() => region.remove(), 3000);
};
