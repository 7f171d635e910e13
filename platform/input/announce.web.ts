import type { Announce } from "./announce.ts";

export type * from "./announce.ts";

const unseen = "position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)";

/** What the page still holds for its screen reader. */
const regions = new Set<HTMLElement>();

function remove(region: HTMLElement) {
  region.remove();
  regions.delete(region);
}

export const announce: Announce = (text) => {
  const region = document.createElement("div");
  region.setAttribute("aria-live", "polite");
  region.style.cssText = unseen;
  document.body.append(region);
  regions.add(region);
  // Screen readers tell only what changes in a region that they have already seen.
  setTimeout(() => region.append(text), 100);
  setTimeout(() => remove(region), 3000);
};

export const clearAnnouncements = () => regions.forEach(remove);
