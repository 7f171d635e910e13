/*
 * Simulates an animated body and offers its state as one frame to draw. The owner calls advance
 * with the time that has passed; this is cut into equal ticks, and each tick moves the clock, the
 * springs of outline and body, the eyes and the color fade. Calls such as poke, changeShape and
 * changeColor only kick springs or set targets and times, which later ticks play out. Under
 * reduced motion no ticks run, and a change jumps straight to the state at rest. Points are
 * matched by index throughout, so seed and shapes need equally many, clockwise from the top.
 */
import { channelsOf, hexOf } from "#shared/avatars/contrast.ts";
import {
  DEFAULT_ORGANIC_COLOR,
  ORGANIC_SHAPE_COUNT,
  organicEyeColor,
  wrappedIndex,
} from "../library/organic-value.ts";
import {
  type Droplet,
  INTRO,
  introDroplets,
  introFaceScale,
  introScale,
  seedCircle,
} from "./organic-intro.ts";
import { ORGANIC_SHAPES, type OrganicShape } from "./organic-shapes.ts";
import type { Point } from "./outline.ts";

const STEP = 1 / 120;
/** After a longer gap the motion goes on where it was, and doesn't catch up. */
const LONGEST_ADVANCE = 0.1;
/**
 * From open through shut to open again.
 */
const BLINK_SECONDS = 0.145;
const HAPPY_TILT = -11;

/** All that one picture needs. Lengths are those of a square of 200 by 200. */
export interface OrganicFrame {
  points: Point[];
  color: string;
  eyeColor: string;
  eyeY: number;
  eyeGap: number;
  smile: number;
  /** How open the eyes are. */
  blink: number;
  /**
   * Goes from 0 to a little above 1 and back during the intro.
   */
  faceScale: number;
  look: Point;
  scaleX: number;
  scaleY: number;
  /** In degrees. */
  rotation: number;
  /**
   * Positive is down: from -3.8 to 3.8, and 3.5 more while a name has the focus.
   */
  floatY: number;
  shadowScale: number;
  stemScale: number;
  droplets: Droplet[];
}

/** A body of jelly that breathes, blinks and answers. Its owner hands it the time and draws its frames. */
export class OrganicMotion {
  /** In seconds. Only ticks move it. */
  time = 0;
  /**
   * Time handed over but not yet ticked, less than one step between calls.
   */
  private accumulator = 0;
  /**
   * The value of time when the intro began, or undefined when none is playing.
   */
  private introStart: number | undefined;
  private introImpulseApplied = false;
  private happyFrom = 0;
  private happyUntil = 0.95;
  private blinkStart: number | undefined;
  /**
   * The value of time from which the next blink is due.
   */
  private nextBlink = 2.2;
  private focused = false;
  private textLength = 0;
  private bodyX = new OrganicSpring(1);
  private bodyY = new OrganicSpring(1);
  private rotation = new OrganicSpring(HAPPY_TILT);
  private smile = new OrganicSpring(0);
  private stem = new OrganicSpring(0);
  private look = { x: 0, y: 0 };
  private colorStart = 0;
  private shapeIndex: number;
  private reducedMotion: boolean;
  private color: string;
  private eyeColor: string;
  /**
   * The color that was shown when the last change came; the fade runs from here to targetColor.
   */
  private fromColor: string;
  private targetColor: string;
  private fromEyes: string;
  /** Each point of the outline hangs on a spring for each axis. */
  private points: { x: OrganicSpring; y: OrganicSpring }[] = [];
  private eyeY: number;
  private eyeGap: number;

  /**
   * The order matters: currentShape reads shapeIndex, and replay looks at reducedMotion to choose
   * between the intro and the state at rest.
   */
  constructor(shapeIndex: number, color: string, reducedMotion = false) {
    this.shapeIndex = wrappedIndex(shapeIndex, ORGANIC_SHAPE_COUNT);
    this.reducedMotion = reducedMotion;
    this.color = this.fromColor = this.targetColor = color;
    this.eyeColor = this.fromEyes = organicEyeColor(color);
    this.eyeY = this.currentShape.eyeY;
    this.eyeGap = this.currentShape.eyeGap;
    this.replay();
  }

  get currentShape(): OrganicShape {
    return ORGANIC_SHAPES[this.shapeIndex]!;
  }

  /** Under reduced motion every change ends in `settle`, so the state is then the shape at rest. */
  get frame(): OrganicFrame {
    const intro = this.introSeconds;
    const scale = intro === undefined ? 1 : introScale(intro);
    // The intro's scale works on the picture alone, about the middle at 100, and leaves the
    // springs as they are. At a scale of 1 the value is passed on untouched, free of rounding.
    const scaled = ({ value }: OrganicSpring) =>
      scale === 1 ? value : 100 + (value - 100) * scale;
    const floatY = this.reducedMotion
      ? 0
      : Math.sin(2.2 * this.time) * 3.8 + (this.focused ? 3.5 : 0);
    // The share of the blink that is over. At 0 and 1 the sine is 0 and the eyes are open; at 0.5
    // they are at 1 - 0.92 = 0.08.
    const blinked =
      this.blinkStart === undefined ? 0 : (this.time - this.blinkStart) / BLINK_SECONDS;
    return {
      points: this.points.map(({ x, y }) => ({ x: scaled(x), y: scaled(y) })),
      color: this.color,
      eyeColor: this.eyeColor,
      eyeY: this.eyeY,
      eyeGap: this.eyeGap,
      smile: clamp(this.smile.value, 0, 1),
      blink: Math.max(0.08, 1 - Math.sin(Math.min(1, blinked) * Math.PI) * 0.92),
      faceScale: intro === undefined ? 1 : introFaceScale(intro),
      look: { ...this.look },
      scaleX: this.bodyX.value,
      scaleY: this.bodyY.value,
      rotation: this.rotation.value,
      floatY,
      shadowScale: Math.max(0.2, (1 - floatY * 0.018) * (this.isSeed ? 0.25 : scale)),
      stemScale: Math.max(0, this.stem.value),
      droplets: intro === undefined ? [] : introDroplets(intro),
    };
  }

  /** Starts the intro again. */
  replay(): void {
    if (this.reducedMotion) {
      this.settle();
      return;
    }
    // The clock isn't set back, so the start of the intro and the next blink are counted from the
    // present time.
    this.restart(seedCircle(), HAPPY_TILT, 0);
    this.introStart = this.time;
    this.introImpulseApplied = false;
    this.nextBlink = this.time + 2.2;
    this.beHappy(0, 0.95);
  }

  /** The shape that it has already is a poke. */
  changeShape(index: number): void {
    // Compared after wrapping, so with 8 shapes an index of 8 counts as the same as 0.
    const before = this.shapeIndex;
    this.shapeIndex = wrappedIndex(index, ORGANIC_SHAPE_COUNT);
    if (this.shapeIndex === before) this.poke();
    else if (this.reducedMotion) this.settle();
    else this.leapToShape();
  }

  changeColor(color: string): void {
    // Asking again for the color that is already the target must not restart the fade. The text is
    // compared, so #fff and #FFFFFF count as different.
    if (color === this.targetColor) return;
    // Starts from the color on show, which may be halfway through an earlier fade, so there is no
    // jump.
    this.fromColor = this.color;
    this.fromEyes = this.eyeColor;
    this.targetColor = color;
    this.colorStart = this.time;
    if (this.reducedMotion) {
      this.settle();
      return;
    }
    this.impulse(-2.4, 2.6);
    this.beHappy(0, 0.78);
  }

  /**
   * Pushes the body wider and flatter, while a change of color makes it narrower and taller.
   */
  poke(): void {
    if (this.reducedMotion) return;
    this.impulse(3.6, -3.9);
    this.beHappy(0, 0.85);
  }

  /** While a name is being typed, the eyes look down and follow it. */
  setLook(focused: boolean, textLength: number): void {
    this.focused = focused;
    this.textLength = textLength;
  }

  setReducedMotion(reducedMotion: boolean): void {
    if (reducedMotion === this.reducedMotion) return;
    this.reducedMotion = reducedMotion;
    // Settles in both directions: an intro or a fade under way ends here and doesn't resume when
    // motion is allowed again.
    this.settle();
    this.nextBlink = this.time + 2.2;
  }

  /** Steps of a fixed length make the motion the same at every frame rate. */
  advance(seconds: number): void {
    // Ignores times that are zero, negative or not finite. At most 0.1 seconds count, which makes
    // 12 ticks.
    if (!Number.isFinite(seconds) || seconds <= 0 || this.reducedMotion) return;
    this.accumulator += Math.min(seconds, LONGEST_ADVANCE);
    // The small tolerance makes up for rounding. Without it a step that falls short by a hair
    // would slip to the next frame, and frame rates would give different results. It can take the
    // remainder just below 0, hence the maximum.
    while (this.accumulator + 1e-10 >= STEP) {
      this.accumulator = Math.max(0, this.accumulator - STEP);
      this.tick(STEP);
    }
  }

  tick(seconds: number): void {
    this.time += seconds;
    // Read after the clock has moved and kept for the whole tick, so that outline and stem agree
    // on the phase.
    const { isSeed } = this;
    // New springs on every tick hold the seed in place, so at the burst the outline starts from
    // the circle without any speed.
    if (isSeed) this.placePoints(seedCircle());
    else this.stepPoints(seconds);
    if ((this.introSeconds ?? 0) >= INTRO.end) this.introStart = undefined;
    this.stepBody(seconds, isSeed);
    this.stepEyes(seconds);
    // Fast at first, then slower: halfway through the 0.24 seconds the share is 1 - 0.5 ** 3 =
    // 0.875.
    const faded = 1 - (1 - clamp((this.time - this.colorStart) / 0.24, 0, 1)) ** 3;
    this.color = mixColor(this.fromColor, this.targetColor, faded);
    this.eyeColor = mixColor(this.fromEyes, organicEyeColor(this.targetColor), faded);
  }

  /** Kicks the body's width and height. */
  impulse(x: number, y: number): void {
    // The limit keeps quick pokes from adding up: a second 3.6 on top of 3.6 gives 6.
    this.bodyX.velocity = clamp(this.bodyX.velocity + x, -6, 6);
    this.bodyY.velocity = clamp(this.bodyY.velocity + y, -6, 6);
  }

  /** Jumps to the shape at rest. */
  settle(): void {
    const { points, hasStem, eyeY, eyeGap } = this.currentShape;
    this.restart(points, 0, hasStem ? 1 : 0);
    this.introStart = undefined;
    this.eyeY = eyeY;
    this.eyeGap = eyeGap;
    this.look = { x: 0, y: 0 };
    // The end of the smile is exclusive, so this ends it now.
    this.happyUntil = this.time;
    // Takes the target, not the color on show, so changeColor has to set it before it calls
    // settle.
    this.color = this.fromColor = this.targetColor;
    this.eyeColor = this.fromEyes = organicEyeColor(this.targetColor);
  }

  static calculateDroplets(introSeconds: number): Droplet[] {
    return introDroplets(introSeconds);
  }

  private get introSeconds(): number | undefined {
    return this.introStart === undefined ? undefined : this.time - this.introStart;
  }

  private get isSeed(): boolean {
    // Without an intro the time counts as endless, so the body is no seed.
    return (this.introSeconds ?? Infinity) < INTRO.burst;
  }

  /**
   * New springs drop all speed. Intro, colors, eye position and smile times are left for the
   * caller to set.
   */
  private restart(points: readonly Point[], rotation: number, stem: number) {
    this.accumulator = 0;
    this.blinkStart = undefined;
    this.placePoints(points);
    this.bodyX = new OrganicSpring(1);
    this.bodyY = new OrganicSpring(1);
    this.rotation = new OrganicSpring(rotation);
    this.smile = new OrganicSpring(0);
    this.stem = new OrganicSpring(stem);
  }

  private placePoints(points: readonly Point[]) {
    this.points = points.map(({ x, y }) => ({ x: new OrganicSpring(x), y: new OrganicSpring(y) }));
  }

  private beHappy(from: number, until: number) {
    this.happyFrom = this.time + from;
    this.happyUntil = this.time + until;
  }

  /**
   * Only adds speed; the points travel because stepPoints now pulls them to the new shape. Each
   * gets 0.16 of its distance as speed, plus a jiggle that goes through two waves around the
   * outline: with 56 points, index 7 gets the full 3, added to x and taken from y.
   */
  private leapToShape() {
    for (const [index, { x, y }] of this.points.entries()) {
      const target = this.currentShape.points[index]!;
      const jiggle = Math.sin((4 * Math.PI * index) / this.points.length) * 3;
      x.velocity += (target.x - x.value) * 0.16 + jiggle;
      y.velocity += (target.y - y.value) * 0.16 - jiggle;
    }
    this.impulse(3, -3.3);
    // Blinks right away, whatever nextBlink says, as the eyes start for their new places.
    this.blinkStart = this.time;
    this.beHappy(0.18, 0.98);
  }

  private stepPoints(seconds: number) {
    // Since tick calls this only after the seed phase, the kick comes on the first tick of the
    // burst, once for each intro.
    if (this.introStart !== undefined && !this.introImpulseApplied) {
      this.introImpulseApplied = true;
      this.impulse(3.6, -3.9);
    }
    for (const [index, { x, y }] of this.points.entries()) {
      // The angle starts at the top and runs clockwise: of 56 points, index 14 has angle 0 and
      // lies on the right. The wobble moves each target in or out along it by at most 1.8.
      const angle = -Math.PI / 2 + (2 * Math.PI * index) / this.points.length;
      const wobble =
        1.05 * Math.sin(3 * angle + 2.4 * this.time) + 0.75 * Math.cos(2 * angle - 1.7 * this.time);
      const target = this.currentShape.points[index]!;
      x.step(target.x + wobble * Math.cos(angle), seconds, 250, 14.5);
      y.step(target.y + wobble * Math.sin(angle), seconds, 250, 14.5);
    }
  }

  private stepBody(seconds: number, isSeed: boolean) {
    // Width and height breathe against each other, by at most 1.6 percent.
    const breath = 0.016 * Math.sin(2.2 * this.time);
    const isHappy = this.time >= this.happyFrom && this.time < this.happyUntil && !this.focused;
    this.bodyX.step(1 + breath, seconds, 225, 11.8);
    this.bodyY.step(1 - breath, seconds, 225, 11.8);
    this.smile.step(isHappy ? 1 : 0, seconds, 200, 15);
    this.rotation.step(isHappy ? HAPPY_TILT : 0, seconds, 145, 11.5);
    this.stem.step(this.currentShape.hasStem && !isSeed ? 1 : 0, seconds, 260, 13);
  }

  private stepEyes(seconds: number) {
    // Covers the same share of the remaining way on each tick, about 11 percent at 1/120 of a
    // second, so the eyes slow down as they arrive and don't overshoot.
    const share = 1 - Math.exp(-14 * seconds);
    const towards = (from: number, to: number) => from + (to - from) * share;
    this.eyeY = towards(this.eyeY, this.currentShape.eyeY);
    this.eyeGap = towards(this.eyeGap, this.currentShape.eyeGap);
    // Each character moves the eyes 1.4 to the right, from -5.6 at length 0 to 5.6 at length 8; at
    // 9 they jump back to the left as a target.
    this.look.x = towards(this.look.x, this.focused ? ((this.textLength % 9) - 4) * 1.4 : 0);
    this.look.y = towards(this.look.y, this.focused ? 6.5 : 0);
    if (this.time - (this.blinkStart ?? this.time) > BLINK_SECONDS) this.blinkStart = undefined;
    if (this.time < this.nextBlink) return;
    this.blinkStart = this.time;
    // A pause of 2.5 to 5.1 seconds that depends on the clock and not on chance, so equal runs
    // blink alike.
    this.nextBlink = this.time + 2.5 + 2.6 * Math.abs(Math.sin(this.time));
  }
}

/**
 * A value pulled towards a target. Its speed is open to kicks from outside, and with the stiffness
 * and damping used here it overshoots before it comes to rest, which is why frame limits smile and
 * stem.
 */
class OrganicSpring {
  value: number;
  velocity = 0;

  constructor(value: number) {
    this.value = value;
  }

  step(target: number, seconds: number, stiffness: number, damping: number) {
    // The new speed already counts for this step's move. From 0 to a target of 1 with stiffness
    // 200, a step of 1/120 gives a speed of 1.67 and a value of 0.0139.
    this.velocity += ((target - this.value) * stiffness - this.velocity * damping) * seconds;
    this.value += this.velocity * seconds;
  }
}

const clamp = (value: number, least: number, most: number) =>
  Math.min(Math.max(value, least), most);

/** What can't be read counts as the default color. */
export const organicChannels = (color: string) =>
  channelsOf(/^#?(?:[\da-f]{3}){1,2}$/i.test(color) ? color : DEFAULT_ORGANIC_COLOR);

/**
 * At either end the color comes back exactly as it was written, such as #f00; in between it is
 * built anew from mixed channels.
 */
function mixColor(from: string, to: string, share: number): string {
  if (share <= 0) return from;
  if (share >= 1) return to;
  const ends = organicChannels(to);
  return hexOf(organicChannels(from).map((start, at) => start + (ends[at]! - start) * share));
}
