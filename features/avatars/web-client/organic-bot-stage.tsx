/*
 * Shows one animated bot that answers clicks, typing and changes of its props. React creates the
 * elements once and leaves out the attributes that change with each frame, so a new render doesn't
 * overwrite them. One motion object lives as long as the component: effects pass changed props on
 * to it, and a loop of animation frames advances it and writes its current frame into the
 * elements. These are found by their data-part names, which must therefore be the same in the
 * markup and in the painting code.
 */
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from "react";
import { hexOf } from "#shared/avatars/contrast.ts";
import {
  ORGANIC_STEM_COLOR,
  organicBodyColor,
  parseOrganicShapeIndex,
} from "../library/organic-value.ts";
import { type BoxProps, Square } from "./organic-bot-avatar.tsx";
import { buildOrganicEyePath } from "./organic-eye.ts";
import { type Droplet, DROPLETS } from "./organic-intro.ts";
import { organicChannels, OrganicMotion } from "./organic-motion.ts";
import { ORGANIC_STEM_PATH } from "./organic-shapes.ts";
import { organicShapeToBezierPath } from "./outline.ts";

export interface OrganicBotStageProps extends BoxProps {
  /** The bot's stored avatar value. */
  color: string;
  /** In place of the shape that the value names. */
  shapeIndex?: number;
  /** A name field beside the stage has the focus, and holds so many characters. */
  nameFocused?: boolean;
  /**
   * Sets how far to the side the eyes look while the name field has the focus.
   */
  nameLength?: number;
  /** A change to a number above 0 plays the intro again. */
  replayTrigger?: number;
  onPoke?: () => void;
}

/**
 * Milliseconds from mounting until the intro starts over. That is still within the seed phase of
 * 195 ms, so the first run never gets to its burst.
 */
const REPLAY_MS = 120;

/** One large, living bot. React renders its elements, and `paint` sets their attributes for each frame. */
export function OrganicBotStage(props: OrganicBotStageProps) {
  const { size = 220, className, style, onPoke } = props;
  const motion = useMotion(props);
  const stage = useRef<HTMLDivElement>(null);
  // A layout effect runs before the browser shows the new elements, which have no outline until
  // the first paint. The function that play returns is the cleanup and ends the loop.
  useLayoutEffect(() => (stage.current ? play(stage.current, motion) : undefined), [motion]);

  function poke() {
    motion.poke();
    onPoke?.();
  }

  return (
    <div
      ref={stage}
      className={className}
      style={{ ...box, width: size, height: size, ...style }}
      onClick={poke}
    >
      <div data-part="glow" style={{ ...glow, width: 0.95 * size, height: 0.95 * size }} />
      <div
        data-part="shadow"
        style={{ ...shadow, bottom: 0.08 * size, width: 0.55 * size, height: 0.12 * size }}
      />
      <Square size={size}>
        {DROPLETS.map(({ angle }, index) => (
          <ellipse key={angle} data-part={`droplet-${index}`} />
        ))}
        <g data-part="figure">
          <path data-part="stem" d={ORGANIC_STEM_PATH} fill={ORGANIC_STEM_COLOR} />
          <path data-part="body" />
          <path data-part="eyes" />
        </g>
      </Square>
    </div>
  );
}

function useMotion(props: OrganicBotStageProps): OrganicMotion {
  const { nameFocused = false, nameLength = 0, replayTrigger = 0 } = props;
  // The ?? lets an index of 0 count as given.
  const shapeIndex = props.shapeIndex ?? parseOrganicShapeIndex(props.color);
  const color = organicBodyColor(props.color);
  // Created on the first render only, with the props of that moment. Later props reach it through
  // the effects below, so the motion isn't cut off by a render.
  const [motion] = useState(() => new OrganicMotion(shapeIndex, color));
  // Also runs on mounting, with the shape that the motion already has, which counts as a poke. The
  // delayed replay below resets the springs that this kicked.
  useEffect(() => motion.changeShape(shapeIndex), [motion, shapeIndex]);
  useEffect(() => motion.changeColor(color), [motion, color]);
  useEffect(() => motion.setLook(nameFocused, nameLength), [motion, nameFocused, nameLength]);
  useEffect(() => {
    if (replayTrigger > 0) motion.replay();
  }, [motion, replayTrigger]);
  // The cleanup keeps the timer from firing after the component is gone.
  useEffect(() => {
    const timer = setTimeout(() => motion.replay(), REPLAY_MS);
    return () => clearTimeout(timer);
  }, [motion]);
  return motion;
}

/** Paints at once and for every frame of the display. Returns what ends that. */
function play(stage: HTMLElement, motion: OrganicMotion): () => void {
  // The first callback has no earlier time to compare with, so it only notes its own.
  let before: number | undefined;
  // Each frame stores the request for the next one, so that the returned function cancels the one
  // that is pending.
  let request = requestAnimationFrame(function next(now) {
    if (before !== undefined) motion.advance((now - before) / 1000);
    before = now;
    paint(stage, motion);
    request = requestAnimationFrame(next);
  });
  paint(stage, motion);
  return () => cancelAnimationFrame(request);
}

/**
 * Takes the frame out once, as its getter builds a new object on every read.
 */
function paint(stage: HTMLElement, { frame, currentShape }: OrganicMotion) {
  const { color, eyeY, eyeGap, look, floatY, shadowScale } = frame;
  const part = (name: string) =>
    stage.querySelector<HTMLElement | SVGElement>(`[data-part=${name}]`)!;
  const set = (name: string, attributes: Record<string, string | number>) => {
    const element = part(name);
    for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, `${value}`);
  };

  // Only a color of six digits can take two more for its opacity.
  const tint = `${hexOf(organicChannels(color))}40`;
  // The glow moves half as far as the body: a floatY of 3.8 puts it at 7.9 pixels.
  Object.assign(part("glow").style, {
    background: `radial-gradient(circle at center, ${tint} 0%, transparent 72%)`,
    transform: `translateY(${6 + floatY * 0.5}px)`,
  });
  // The shadow shrinks with the square of its scale, and its box keeps its lower edge.
  const sunk = (1 - shadowScale) * 50;
  // The shift is a percentage of the unscaled height: a shadowScale of 0.5 gives 25% and a scale
  // of 0.25.
  part("shadow").style.transform = `translateY(${sunk}%) scale(${shadowScale ** 2})`;

  // Goes through all the elements, not just the droplets in flight, so that one without a droplet
  // is set to radius 0 and disappears.
  for (const index of DROPLETS.keys()) {
    set(`droplet-${index}`, { fill: color, ...dropletAttributes(frame.droplets[index]) });
  }
  // Scaling and turning happen about the middle of the square, which the last translate brings to
  // 0 0. The first one puts it back, lowered by floatY.
  const squash = `rotate(${frame.rotation}) scale(${frame.scaleX} ${frame.scaleY})`;
  set("figure", { transform: `translate(100 ${100 + floatY}) ${squash} translate(-100 -100)` });
  // A shape without a stem hides it at once, while the spring would still take time to go down.
  const stemScale = currentShape.hasStem ? frame.stemScale : 0;
  set("stem", { transform: `translate(100 ${frame.points[0]?.y ?? 40}) scale(${stemScale})` });
  set("body", { d: organicShapeToBezierPath(frame.points), fill: color });
  // The eyes are drawn about 0 0 and moved afterwards, so faceScale makes them grow from the
  // middle of the face.
  set("eyes", {
    d: [-eyeGap, eyeGap].map((x) => buildOrganicEyePath(x, 0, frame.smile, frame.blink)).join(" "),
    fill: frame.eyeColor,
    transform: `translate(${100 + look.x} ${eyeY + look.y}) scale(${frame.faceScale})`,
  });
}

/**
 * SVG wants degrees where the droplet has radians. Turned this way, radiusX lies along the line of
 * flight.
 */
function dropletAttributes(droplet: Droplet | undefined): Record<string, string | number> {
  if (!droplet) return { rx: 0, ry: 0 };
  const { center, radiusX, radiusY, angle, opacity } = droplet;
  const transform = `translate(${center.x} ${center.y}) rotate(${(angle * 180) / Math.PI})`;
  return { rx: radiusX, ry: radiusY, opacity, transform };
}

const box: CSSProperties = {
  position: "relative",
  display: "flex",
  alignItems: "center",
  justifyContent: "center",
  cursor: "pointer",
  userSelect: "none",
};
const round: CSSProperties = { position: "absolute", borderRadius: "50%", pointerEvents: "none" };
const glow: CSSProperties = { ...round, transition: "background 0.3s ease" };
const shadow: CSSProperties = {
  ...round,
  background: "radial-gradient(ellipse at center, rgba(0, 0, 0, 0.28) 0%, transparent 72%)",
};
