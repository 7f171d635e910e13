/*
 * Draws the object that goes with reading, writing or computer work, and nothing for other
 * activities. Fixed parts are drawn directly, while moving parts go through the `layer` that the
 * caller hands in. Each drawing fills the whole square, so parts line up by coordinates and later
 * ones cover earlier ones.
 */
import { StyleSheet, View } from "react-native";
import { Drawing, type DrawnPath } from "#platform/media/drawing.tsx";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { roundedRectPath } from "../paths.ts";
import type { WrapLayer } from "./layers.ts";

/** Up to this size the finest lines are left out. */
const COMPACT_SIZE = 38;

interface MascotPropProps {
  activity: LogoAvatarActivity;
  size: number;
  layer: WrapLayer;
}

/** What the mascot has before it: a book, a keyboard or a screen. */
export function MascotProp({ activity, size, layer }: MascotPropProps) {
  const { foreground, background } = useMobileTokens();
  const isDetailed = size > COMPACT_SIZE;
  // At size 25 one point is 4 units, which beats 2.4; from about size 42 up, 2.4 wins. `more`
  // comes last so that it can replace a default such as the fill.
  const line = (d: string, more?: Partial<DrawnPath>): DrawnPath => ({
    d,
    fill: "none",
    stroke: foreground,
    strokeWidth: Math.max(2.4, 100 / size), // never thinner than one point
    strokeLinecap: "round",
    strokeLinejoin: "round",
    ...more,
  });
  // The background fill hides the part of the figure that lies behind the object.
  const solid = (d: string) => line(d, { fill: background });
  const draw = (...paths: DrawnPath[]) => (
    <View style={StyleSheet.absoluteFill}>
      <Drawing size={size} viewBox="0 0 100 100" paths={paths} />
    </View>
  );

  if (activity === "reading") {
    // The reading line passes behind this strip on its way from one page to the other.
    const gutter = { d: "M47 79.5H53V90H47Z", fill: background };
    // The order matters: the page lies below the moving line, the gutter above it, and the spine
    // at 50 comes after the gutter, which would otherwise paint over it.
    return (
      <>
        {draw(solid("M22 76Q36 71 50 77Q64 71 78 76V96Q64 91 50 97Q36 91 22 96Z"))}
        {isDetailed && layer("reading line", draw(line("M27 81.5H36")))}
        {draw(gutter, line("M50 77V97"), line("M28 84H43M57 84H72", { opacity: 0.8 }))}
      </>
    );
  }
  if (activity === "writing") {
    // The two halves of the keys are separate layers because each has its own opacity and shift.
    return (
      <>
        {draw(solid(roundedRectPath(22, 75, 56, 22, 3)), line("M36 90H64", { opacity: 0.85 }))}
        {layer("left keys", draw(line("M29 82H35M40 82H46")))}
        {layer("right keys", draw(line("M54 82H60M65 82H71")))}
      </>
    );
  }
  if (activity === "computer") {
    const stand = isDetailed ? [line("M47 96V98M39 98H61")] : [];
    const arrow = { d: "M31 75V89L34.5 85.5L39 91L42 89L38 83.5L45 82Z", fill: foreground };
    return (
      <>
        {draw(solid(roundedRectPath(22, 72, 56, 24, 3)), ...stand)}
        {isDetailed && layer("selection", draw(line(roundedRectPath(53, 80, 16, 11, 1))))}
        {layer("pointer", draw(arrow))}
      </>
    );
  }
  return null;
}
