/** Where the display folds or has a hinge, in the units of the window's width. */
export interface FoldRegion {
  x: number;
  y: number;
  width: number;
  height: number;
}

const TABLETOP_MARGIN = 160;
const none: readonly FoldRegion[] = [];

/** No platform of this build reports any. */
export const useFoldRegions = (): readonly FoldRegion[] => none;

export function crossesWindow(
  { x, y, width, height }: FoldRegion,
  windowWidth: number,
  windowHeight: number,
): boolean {
  const isRectangle = [x, y, width, height].every(Number.isFinite) && width >= 0 && height >= 0;
  const isInside = x < windowWidth && x + width > 0 && y < windowHeight && y + height > 0;
  return isRectangle && isInside;
}

/** Where a screen that is bent like a laptop divides into an upper and a lower half. */
export function tabletopLayout(
  windowWidth: number,
  windowHeight: number,
  regions: readonly FoldRegion[],
): { top: number; gap: number } | null {
  const hinge = regions.find(
    (region) =>
      crossesWindow(region, windowWidth, windowHeight) &&
      region.width > region.height &&
      region.y >= TABLETOP_MARGIN &&
      windowHeight - region.y - region.height >= TABLETOP_MARGIN,
  );
  return hinge ? { top: hinge.y, gap: hinge.height } : null;
}
