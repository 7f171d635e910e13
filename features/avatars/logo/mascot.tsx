/*
 * Stacks the plate, the body, the eyes, the prop and an edge. Eyes and prop are nested inside the
 * figure's layer, so they follow its breathing and add their own movement to it. The caller's
 * `layer` decides whether those views are plain or animated.
 */
import { StyleSheet, View } from "react-native";
import { Drawing, VectorPicture } from "#platform/media/drawing.tsx";
import type { LogoAvatarTraits } from "#shared/avatars/logo/traits.ts";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import type { WrapLayer } from "./layers.ts";
import { MASCOT_CORNER, mascotBody, mascotEyes } from "./mascot-figure.ts";
import { MascotProp } from "./mascot-prop.tsx";

/** A smaller mascot holds nothing in its hands, and doesn't move. */
export const MASCOT_DETAIL_SIZE = 24;

export interface MascotLook {
  traits: LogoAvatarTraits;
  size: number;
  activity: LogoAvatarActivity;
}

/** The figure on its plate. */
export function Mascot({ traits, size, activity, layer }: MascotLook & { layer: WrapLayer }) {
  const tokens = useMobileTokens();
  const borderRadius = MASCOT_CORNER * size;
  const body = mascotBody(traits, size, useResolvedAppearance());
  const eyes = [mascotEyes(traits.color, tokens)];
  // A sibling after the figure, the edge stays put while the figure moves and is painted over it.
  // It repeats the radius to follow the plate's corners.
  const edge = { borderRadius, borderWidth: size / 200, borderColor: tokens.border };
  return (
    <View style={[styles.plate, { borderRadius, backgroundColor: tokens.sidebar }]}>
      {layer(
        "figure",
        <>
          <VectorPicture size={size} markup={body} />
          {layer("eyes", <Drawing size={size} viewBox="0 0 100 100" paths={eyes} />)}
          {size < MASCOT_DETAIL_SIZE ? null : (
            <MascotProp activity={activity} size={size} layer={layer} />
          )}
        </>,
      )}
      <View style={[StyleSheet.absoluteFill, edge]} />
    </View>
  );
}

/**
 * The plate takes its extent from its parent but the drawings take theirs from `size`, so the two
 * must agree. Hidden overflow cuts the figure at the rounded corners.
 */
const styles = StyleSheet.create({
  plate: { position: "absolute", inset: 0, overflow: "hidden" },
});
