import { Drawing, VectorPicture } from "#platform/media/drawing.tsx";
import { contrastRatio } from "#shared/avatars/contrast.ts";
import { logoBodyMarkup } from "#shared/avatars/logo/body-markup.ts";
import { LOGO_BODY_PATH, logoAvatarPaint } from "#shared/avatars/logo/paint.ts";
import type { LogoAvatarTraits } from "#shared/avatars/logo/traits.ts";
import type { LogoAvatarActivity } from "#shared/thread/activity.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { botEyeColor } from "#ui/theme/bot-palette.ts";
import type { DesignTokens } from "#ui/theme/tokens.ts";
import { StyleSheet, View } from "react-native";
import { bodyPath, ellipsePath } from "../paths.ts";
import { EYE_LINE, type WrapLayer } from "./layers.ts";
import { MascotProp } from "./mascot-prop.tsx";

/** A smaller mascot holds nothing in its hands, and doesn't move. */
export const MASCOT_DETAIL_SIZE = 24;

export interface MascotLook {
  traits: LogoAvatarTraits;
  size: number;
  activity: LogoAvatarActivity;
}

const eyes = [40.5, 59.5].map((x) => ellipsePath(x, EYE_LINE, 5.2, 8)).join("");

/** The figure on its plate. */
export function Mascot({ traits, size, activity, layer }: MascotLook & { layer: WrapLayer }) {
  const tokens = useMobileTokens();
  const borderRadius = 0.23 * size;
  const eyePaths = [{ d: eyes, fill: eyeColorOn(traits.color, tokens) }];
  const edge = { borderRadius, borderWidth: size / 200, borderColor: tokens.border };
  return (
    <View style={[styles.plate, { borderRadius, backgroundColor: tokens.sidebar }]}>
      {layer(
        "figure",
        <>
          <Body color={traits.color} originalOrange={traits.originalOrange} size={size} />
          {layer("eyes", <Drawing size={size} viewBox="0 0 100 100" paths={eyePaths} />)}
          {size < MASCOT_DETAIL_SIZE ? null : (
            <MascotProp activity={activity} size={size} layer={layer} />
          )}
        </>,
      )}
      <View style={[StyleSheet.absoluteFill, edge]} />
    </View>
  );
}

type BodyProps = Pick<LogoAvatarTraits, "color" | "originalOrange"> & { size: number };

function Body({ color, originalOrange, size }: BodyProps) {
  const { stroke, strokeWidth } = bodyPath(
    LOGO_BODY_PATH,
    color,
    100 / size,
    useResolvedAppearance(),
  );
  const edge = stroke ? { stroke, "stroke-width": strokeWidth } : undefined;
  const markup = logoBodyMarkup(logoAvatarPaint(color, originalOrange), edge);
  return <VectorPicture size={size} markup={markup} />;
}

function eyeColorOn(color: string, { foreground, background }: DesignTokens): string {
  if (contrastRatio(color, botEyeColor) >= 3.5) return botEyeColor;
  return contrastRatio(color, foreground) >= contrastRatio(color, background)
    ? foreground
    : background;
}

const styles = StyleSheet.create({
  plate: { position: "absolute", inset: 0, overflow: "hidden" },
});
