import type { SandboxKind } from "#contract/primitives.ts";
import type { TeachRecordingEvent } from "#contract/work/teach-recordings.ts";
import type { Environment } from "../environment.ts";

export interface ScreenSize {
  width: number;
  height: number;
}

export const DEFAULT_TEACH_RECORDING_TTL_MS = 600_000;
export const DEFAULT_COMPUTER_SCREEN: Readonly<ScreenSize> = { width: 1280, height: 800 };
export const BOAT_COMPUTER_SCREEN: Readonly<ScreenSize> = { width: 1920, height: 1080 };

/** From a browser's names of keys to those of the X Window System. */
const computerKeys = new Map([
  ["Enter", "Return"],
  ["Tab", "Tab"],
  ["Backspace", "BackSpace"],
  ["Escape", "Escape"],
  ["Delete", "Delete"],
  ["Home", "Home"],
  ["End", "End"],
  ["ArrowLeft", "Left"],
  ["ArrowRight", "Right"],
  ["ArrowUp", "Up"],
  ["ArrowDown", "Down"],
]);

/** How long a recording may stay open. */
export function teachRecordingTtlMs(env: Environment = process.env): number {
  const lifetime = Number(env["TEACH_RECORDING_TTL_MS"]);
  return Number.isFinite(lifetime) && lifetime >= 1000 ? lifetime : DEFAULT_TEACH_RECORDING_TTL_MS;
}

/** Null for shortcuts and function keys, which stay with the user's own browser. */
export function teachCaptureKey(
  key: string,
  modifiers: { metaKey?: boolean; ctrlKey?: boolean; altKey?: boolean } = {},
): string | null {
  if (modifiers.metaKey || modifiers.ctrlKey || modifiers.altKey) return null;
  return key.length === 1 || computerKeys.has(key) ? key : null;
}

/** Characters go as text, so they arrive whatever the computer's keyboard layout is. */
export function computerInputForDomKey(
  key: string,
): { kind: "clipboard"; text: string } | { kind: "key"; key: string } {
  if (key.length === 1) return { kind: "clipboard", text: key };
  return { kind: "key", key: computerKeys.get(key) ?? key };
}

export function computerScreenSize(kind: SandboxKind): ScreenSize {
  return kind === "boat" ? BOAT_COMPUTER_SCREEN : DEFAULT_COMPUTER_SCREEN;
}

const orOne = (value: number | undefined) => (Number(value) > 0 ? Number(value) : 1);

/** The viewer shows the whole screen, centred between bars. A point on a bar maps to the edge. */
export function mapTeachPointer(
  x: number,
  y: number,
  viewer: { left: number; top: number } & Partial<ScreenSize>,
  screen: ScreenSize,
): { x: number; y: number } {
  const [width, height] = [orOne(viewer.width), orOne(viewer.height)];
  const scale = orOne(Math.min(width / screen.width, height / screen.height));
  function toPixel(offset: number, shown: number, pixels: number) {
    const bar = (shown - pixels * scale) / 2;
    return Math.max(0, Math.min(Math.round((offset - bar) / scale), pixels - 1));
  }
  return {
    x: toPixel(x - viewer.left, width, screen.width),
    y: toPixel(y - viewer.top, height, screen.height),
  };
}

/** The event as it may be stored. */
export function sanitizeTeachRecordingEvent(event: TeachRecordingEvent): TeachRecordingEvent {
  if (!event.sensitive) return event;
  const { key, text, ...harmless } = event;
  return harmless;
}
