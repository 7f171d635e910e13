/*
 * Draws a character as one SVG: gradients and a clip first, then the shaded body, the mouth and
 * two eyes. The color becomes a set of paints that the parts share, and the geometry comes from
 * the character and the common look. `Definitions` and `Body` meet only through ids, so both must
 * get the same prefix. Movement is declared inside the eyes, and leaving those elements out is
 * what makes a character still.
 */
import { useId } from "react";
import { useReducedMotion } from "#platform/look/use-reduced-motion.ts";
import { CHARACTER_LOOK, type CharacterPaint, characterPaint } from "./character-look.ts";
import { type Character, MOUTHS } from "./characters.ts";

export interface BotCharacterProps {
  character: Character;
  color: string;
  /** In CSS pixels. */
  size?: number;
  className?: string;
  /** Gives characters that stand side by side different moments to blink and to glance. */
  phase?: number;
  still?: boolean;
}

/** A cartoon character. The browser itself moves its eyes: no script runs for a frame. */
export function BotCharacter(props: BotCharacterProps) {
  const { character, color, size = 38, className, phase = 0, still = false } = props;
  // A page looks these ids up in all of its drawings at once.
  const prefix = `bot-character-${useId().replaceAll(/[^\w-]/g, "")}`;
  // Either reason is enough to leave the animations out, and the eyes then rest open with the
  // pupils in the middle.
  const moves = !useReducedMotion() && !still;
  const paint = characterPaint(color);
  // `eyeGap` is the distance from the middle to one eye: with 12, the eyes stand at 38 and 62.
  const { id, eyeY, eyeGap, mouth, mouthY } = character;
  return (
    <svg
      aria-hidden
      data-character={id}
      className={className}
      width={size}
      height={size}
      viewBox="0 0 100 100"
      style={{ display: "block", flex: "none", overflow: "visible" }}
    >
      <Definitions character={character} paint={paint} prefix={prefix} />
      <Body character={character} paint={paint} prefix={prefix} />
      <path
        d={MOUTHS[mouth].d}
        transform={`translate(50 ${mouthY})`}
        fill={MOUTHS[mouth].filled ? paint.deep : "none"}
        stroke={MOUTHS[mouth].filled ? "none" : paint.deep}
        strokeWidth={CHARACTER_LOOK.mouthWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Eye x={50 - eyeGap} y={eyeY} phase={phase} moves={moves} />
      <Eye x={50 + eyeGap} y={eyeY} phase={phase} moves={moves} />
    </svg>
  );
}

interface BodyProps {
  character: Character;
  paint: CharacterPaint;
  prefix: string;
}

/**
 * The shade uses the square's own units, so its center doesn't depend on the body's shape. The
 * glows keep the default, the box of whatever they fill, so one round gradient stretches to fit a
 * flat ellipse and one cheek glow serves both cheeks.
 */
function Definitions({ character, paint, prefix }: BodyProps) {
  const { body, floor, gloss, cheek } = CHARACTER_LOOK;
  return (
    <defs>
      <clipPath id={`${prefix}-body`}>
        <path d={character.path} />
      </clipPath>
      <radialGradient id={`${prefix}-shade`} gradientUnits="userSpaceOnUse" {...body}>
        <stop offset={0} stopColor={paint.light} />
        <stop offset={0.5} stopColor={paint.base} />
        <stop offset={1} stopColor={paint.shadow} />
      </radialGradient>
      <Glow id={`${prefix}-floor`} color={paint.deep} opacity={floor.opacity} />
      <Glow id={`${prefix}-gloss`} color="#fff" opacity={gloss.opacity} />
      <Glow id={`${prefix}-cheek`} color={cheek.color} opacity={cheek.opacity} />
    </defs>
  );
}

/**
 * Both stops have the same color and only the opacity falls to 0, so an ellipse filled with it
 * shows no border.
 */
const Glow = ({ id, color, opacity }: { id: string; color: string; opacity: number }) => (
  <radialGradient id={id}>
    <stop offset={0} stopColor={color} stopOpacity={opacity} />
    <stop offset={1} stopColor={color} stopOpacity={0} />
  </radialGradient>
);

/**
 * The whole outline is first filled with the rim color, then covered by the shaded body, shifted
 * 1.3 right and 1.9 down. The clip is on the group and not on the shifted path, so it stays at the
 * outline: the rim shows at the upper left and nothing sticks out at the lower right. Marks are
 * keyed by `cx`, so those of one character need different ones.
 */
function Body({ character: { path, marks = [], eyeY, eyeGap }, paint, prefix }: BodyProps) {
  const { rimShift, floor, gloss, cheek, mark } = CHARACTER_LOOK;
  const url = (name: string) => `url(#${prefix}-${name})`;
  return (
    <>
      <path d={path} fill={paint.rim} />
      <g clipPath={url("body")}>
        <path d={path} fill={url("shade")} transform={`translate(${rimShift.x} ${rimShift.y})`} />
        <ellipse cx={floor.cx} cy={floor.cy} rx={floor.rx} ry={floor.ry} fill={url("floor")} />
        {marks.map(([cx, cy, rx, ry]) => (
          <ellipse key={cx} {...{ cx, cy, rx, ry }} fill={mark.color} opacity={mark.opacity} />
        ))}
        <ellipse
          cx={gloss.cx}
          cy={gloss.cy}
          rx={gloss.rx}
          ry={gloss.ry}
          transform={`rotate(${gloss.angle} ${gloss.cx} ${gloss.cy})`}
          fill={url("gloss")}
        />
        {[-1, 1].map((side) => (
          <ellipse
            key={side}
            cx={50 + side * (eyeGap + cheek.dx)}
            cy={eyeY + cheek.dy}
            rx={cheek.rx}
            ry={cheek.ry}
            fill={url("cheek")}
          />
        ))}
      </g>
    </>
  );
}

/**
 * The eye stays open for 90% of the cycle, about 5 seconds, is down to a tenth of its height at
 * 94% and open again at 98%. `values` and `keyTimes` need the same number of entries.
 */
const blink = {
  type: "scale",
  values: "1 1;1 1;1 0.1;1 1;1 1",
  keyTimes: "0;0.9;0.94;0.98;1",
  dur: "5.6s",
};

/**
 * Equal neighbors in `values` are pauses: the pupils move left from 1.28 to 1.92 seconds and stay
 * there until 3.2. Nine values make eight intervals, and each needs its own spline, or the browser
 * drops the animation.
 */
const gaze = {
  type: "translate",
  values: "0 0;0 0;-2.6 0.4;-2.6 0.4;2.6 -1.2;2.6 -1.2;0 2;0 2;0 0",
  keyTimes: "0;0.16;0.24;0.4;0.48;0.64;0.72;0.88;1",
  dur: "8s",
  calcMode: "spline",
  keySplines: Array.from({ length: 8 }, () => "0.45 0 0.25 1").join(";"),
};

/** An animation that has begun in the past enters its cycle part of the way through. */
const loop = (secondsAhead: number) => ({
  attributeName: "transform",
  repeatCount: "indefinite",
  begin: `${-Math.round(secondsAhead * 100) / 100}s`,
});

/**
 * An animated transform replaces the one on its own element, so position, blink and gaze each have
 * a group. The outer one puts the origin at the eye's middle, about which the blink then scales.
 * The gaze lies inside the blink, so the pupil is squashed along with the white. Both eyes get the
 * same phase and move together: with phase 2 the blink starts 2.6 seconds in and the gaze 4.2.
 */
function Eye({ x, y, phase, moves }: { x: number; y: number; phase: number; moves: boolean }) {
  const { eye, glint, spark } = CHARACTER_LOOK;
  return (
    <g transform={`translate(${x} ${y})`}>
      <g>
        {moves && <animateTransform {...blink} {...loop(phase * 1.3)} />}
        <ellipse rx={eye.rx} ry={eye.ry} fill="#fff" />
        <g>
          {moves && <animateTransform {...gaze} {...loop(phase * 2.1)} />}
          <circle r={eye.pupil} fill={eye.ink} />
          <circle cx={glint.x} cy={glint.y} r={glint.r} fill="#fff" />
          <circle cx={spark.x} cy={spark.y} r={spark.r} fill="#fff" opacity={spark.opacity} />
        </g>
      </g>
    </g>
  );
}
