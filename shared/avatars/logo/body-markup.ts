/*
 * Builds the picture as one string, from the inside out: small helpers write gradients, masks and
 * paths, and the exported function nests them. The definitions come first, and the shapes refer to
 * them by id, so an id has to be the same in both places. Palette colors and the fixed lighting
 * meet only in the gradients. Later shapes cover earlier ones, which makes the order of the lists
 * part of the look.
 */
import {
  LOGO_AVATAR_LIGHTING,
  LOGO_BODY_PATH,
  LOGO_LEFT_HAND_PATH,
  LOGO_RIGHT_HAND_PATH,
  type LogoAvatarPalette,
  type LogoLight,
} from "./paint.ts";

/**
 * A stop without an opacity is opaque.
 */
type Stop = readonly [offset: number, color: string, opacity?: number];

/**
 * The lit body and the hands, as an SVG document of 100 by 100. Nothing in it moves, so a device
 * paints its gradients and masks once and then only shifts the picture. `edge` holds the attributes
 * of a line around the body.
 */
export function logoBodyMarkup(palette: LogoAvatarPalette, edge?: object): string {
  const body = (paint: string) => filled(LOGO_BODY_PATH, paint);
  // Each sheet covers the whole mask area. They lie on top of each other in the order given, so
  // the black ones must follow the white one to darken it.
  const sheets = (...paints: string[]) => paints.map((paint) => filled("M0 0H100V110H0Z", paint));
  // The masks let the upper rim through where they are bright, and more so to the right. The hands
  // come after the contact shadows and so lie over them, and the clip path cuts off what reaches
  // beyond the body. The edge comes last and outside the clip, or half of its width would be lost.
  return element("svg", { xmlns: "http://www.w3.org/2000/svg", viewBox: "0 0 100 100" }, [
    element("defs", {}, [
      ...shading(palette),
      ...rimLights(palette),
      element("clipPath", { id: "body" }, [element("path", { d: LOGO_BODY_PATH })]),
      mask("rim-upper-mask", sheets("rim-direction", "rim-upper-cut", "rim-left-trim")),
      mask("rim-lower-mask", sheets("rim-lower-fade")),
    ]),
    element("g", { transform: "translate(0 9)" }, [
      body("fill"),
      body("shade"),
      body("light"),
      element("g", { "clip-path": "url(#body)" }, [
        element("g", { mask: "url(#rim-upper-mask)" }, [body("rim-upper")]),
        element("g", { mask: "url(#rim-lower-mask)" }, [body("rim-left"), body("rim-right")]),
        body("left-contact"),
        body("right-contact"),
        filled(LOGO_LEFT_HAND_PATH, "left"),
        filled(LOGO_RIGHT_HAND_PATH, "right"),
        filled(LOGO_LEFT_HAND_PATH, "left-light"),
        filled(LOGO_RIGHT_HAND_PATH, "right-light"),
      ]),
      edge ? element("path", { d: LOGO_BODY_PATH, fill: "none", ...edge }) : "",
    ]),
  ]);
}

// oxfmt-ignore
function shading({ base, edge, shadow, flank, contact }: LogoAvatarPalette): string[] {
  // The palette has a flank color too, so the flank's place is read below by its full name.
  const { body, crown, leftHand, rightHand, handLight, leftContact, rightContact } = LOGO_AVATAR_LIGHTING;
  // Peak and shoulder are opacities. Left in the place, they would be written out as attributes of
  // the gradient.
  const { peak, shoulder, ...crownPlace } = crown;
  const hand: Stop[] = [[0, base], [0.28, base], [1, shadow]];
  const touch = fading(contact, [0, 0.72], [0.45, 0.64], [0.65, 0.3], [0.9, 0.04], [1, 0]);
  return [
    radial("fill", body, [[0, base], [0.48, base], [1, edge]]),
    radial("shade", LOGO_AVATAR_LIGHTING.flank, fading(flank, [0, 0.94], [0.4, 0.94], [0.65, 0.76], [0.85, 0.22], [1, 0])),
    radial("light", crownPlace, fading("#fff", [0, peak], [0.4, shoulder], [1, 0])),
    radial("left", leftHand, hand),
    radial("right", rightHand, hand),
    radial("left-light", { ...leftHand, r: handLight.r }, fading("#fff", [0, handLight.leftPeak], [1, 0])),
    radial("right-light", { ...rightHand, r: handLight.r }, fading("#fff", [0, handLight.rightPeak], [1, 0])),
    radial("left-contact", leftContact, touch),
    radial("right-contact", rightContact, touch),
  ];
}

// oxfmt-ignore
function rimLights({ rim }: LogoAvatarPalette): string[] {
  const { rimUpper, rimLeftTrim, rimLeft, rimRight } = LOGO_AVATAR_LIGHTING;
  // A thin ring near the end of the radius: nothing up to 0.873, full strength from 0.891 to
  // 0.912, and gone again at 0.955.
  const side = (peak: number, tail: number) =>
    fading(rim, [0, 0], [0.873, 0], [0.891, peak], [0.912, peak], [0.93, tail], [0.955, 0], [1, 0]);
  // White and black share these steps, so one mask opens just where the other closes. At a height
  // of 47 both are at half strength, and the upper rim passes into the side rims without a seam.
  const lowerHalf = (color: string) => fading(color, [0, 0], [0.36, 0], [0.58, 1], [1, 1]);
  return [
    linear("rim-direction", 100, 0, fading("#fff", [0, 0.25], [0.5, 0.72], [1, 1])),
    linear("rim-lower-fade", 0, 100, lowerHalf("#fff")),
    linear("rim-upper-cut", 0, 100, lowerHalf("#000")),
    radial("rim-left-trim", rimLeftTrim, fading("#000", [0, 0.6], [0.9, 0.6], [0.94, 0.5], [0.965, 0], [1, 0])),
    radial("rim-upper", rimUpper, fading(rim, [0, 0], [0.818, 0], [0.855, 0.035], [0.882, 0.14], [0.9, 0.42], [0.918, 0.53], [0.941, 0.2], [0.973, 0], [1, 0])),
    radial("rim-left", rimLeft, side(0.22, 0.1)),
    radial("rim-right", rimRight, side(0.46, 0.2)),
  ];
}

/** Nothing is escaped: all that is written here are numbers and hex colors of the app's own. */
function element(name: string, attributes: object, children: readonly string[] = []): string {
  // Keys are written as they stand, so they must be real SVG names such as stop-color, not
  // stopColor.
  const pairs = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`);
  return `<${name}${pairs.join("")}>${children.join("")}</${name}>`;
}

const filled = (d: string, paint: string) => element("path", { d, fill: `url(#${paint})` });

/**
 * Puts the one color between each pair: [0.4, 0.64] becomes [0.4, color, 0.64].
 */
const fading = (color: string, ...steps: [offset: number, opacity: number][]): Stop[] =>
  steps.map(([offset, opacity]) => [offset, color, opacity]);

const stop = ([offset, color, opacity = 1]: Stop) =>
  element("stop", { offset, "stop-color": color, "stop-opacity": opacity });

/**
 * The place supplies the whole geometry, as each of its fields becomes an attribute.
 */
const radial = (id: string, place: LogoLight, stops: Stop[]) =>
  element("radialGradient", { id, ...place }, stops.map(stop));

/**
 * The line starts at the origin, so (100, 0) runs from left to right and (0, 100) from top to
 * bottom.
 */
function linear(id: string, x2: number, y2: number, stops: Stop[]): string {
  const line = { gradientUnits: "userSpaceOnUse", x1: 0, y1: 0, x2, y2 };
  return element("linearGradient", { id, ...line }, stops.map(stop));
}

/**
 * User space keeps the area the same for every shape that is masked. By default it would follow
 * the bounds of that shape.
 */
const mask = (id: string, sheets: string[]) =>
  element("mask", { id, maskUnits: "userSpaceOnUse", x: 0, y: 0, width: 100, height: 110 }, sheets);
