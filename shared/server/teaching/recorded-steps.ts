/*
 * Turns recorded input events into sentences that describe a person's steps. At most one step is
 * open at a time: keys and pointer events extend it while they belong together, and it is written
 * down once something else arrives. Typed text is held until its run ends, since a word such as
 * "token" can be recognised for redaction only in the joined keys.
 */
import type { TeachRecordingEvent } from "#contract/work/teach-recordings.ts";

const REDACTED = "[redacted input]";
const DRAG_THRESHOLD_PIXELS = 8;
const DEFAULT_SCROLL_STEPS = 3;

interface Point {
  x: number;
  y: number;
}

/** A step that later events may still add to. */
type OpenStep =
  | { kind: "typing"; text: string }
  | { kind: "secret typing" }
  | { kind: "press"; button: string; from: Point; to: Point };

const at = ({ x, y }: Point) => `(${x}, ${y})`;

function redact(text: string): string {
  return /password|secret|token|api[_-]?key/i.test(text) ? REDACTED : text;
}

export function scrollDirection(type: string | undefined): "up" | "left" | "right" | "down" {
  return type === "up" || type === "left" || type === "right" ? type : "down";
}

function describeOpenStep(step: OpenStep): string {
  if (step.kind !== "press") {
    return `Type ${JSON.stringify(step.kind === "typing" ? redact(step.text) : REDACTED)}.`;
  }
  const { button, from, to } = step;
  // Only the two end points count: 7 pixels apart is a click, 8 a drag, and a pointer that wanders
  // off and returns is a click.
  return Math.hypot(to.x - from.x, to.y - from.y) >= DRAG_THRESHOLD_PIXELS
    ? `Drag ${button} button from ${at(from)} to ${at(to)}.`
    : `Click ${button} button at ${at(from)}.`;
}

function describeScroll({ type, text, x, y }: TeachRecordingEvent): string {
  // A missing text means 3, while a count of 1 or a text that is no number leaves the count out of
  // the sentence.
  const count = Number(text ?? DEFAULT_SCROLL_STEPS);
  const times = Number.isFinite(count) && count > 1 ? ` ${count} times` : "";
  const place = x === undefined || y === undefined ? "" : ` at ${at({ x, y })}`;
  return `Scroll ${scrollDirection(type)}${times}${place}.`;
}

function describePointer(type: string, button: string, point: Point): string {
  if (type === "move") return `Move pointer to ${at(point)}.`;
  const action = type === "click" ? "Click" : type === "up" ? "Release" : type;
  return `${action} ${button} button at ${at(point)}.`;
}

/** Keys in a row become one text, and a press with its moves and its release one click or drag. */
export function recordedSteps(events: readonly TeachRecordingEvent[]): string[] {
  const steps: string[] = [];
  let open: OpenStep | undefined;

  // Writes down the open step before the next one begins, which keeps the steps in the order of
  // the events. Without an argument nothing is open afterwards.
  function begin(next?: OpenStep) {
    if (open) steps.push(describeOpenStep(open));
    open = next;
  }

  function add(step: string) {
    begin();
    steps.push(step);
  }

  function takeKey({ key, sensitive }: TeachRecordingEvent) {
    if (sensitive) {
      // A run of secret keys makes one step that holds neither the keys nor their number.
      if (open?.kind !== "secret typing") begin({ kind: "secret typing" });
    } else if (key?.length === 1) {
      if (open?.kind === "typing") open.text += key;
      else begin({ kind: "typing", text: key });
    } else if (key) {
      add(`Press key: ${key}.`);
    }
  }

  function takePointer({ type = "click", button = "left", x = 0, y = 0 }: TeachRecordingEvent) {
    const point = { x, y };
    if (type === "down") {
      begin({ kind: "press", button, from: point, to: point });
    } else if (open?.kind === "press" && (type === "move" || type === "up")) {
      open.to = point;
      if (type === "up") begin();
    } else {
      // A move or release without an open press stands alone, as when typing came between press
      // and release.
      add(describePointer(type, button, point));
    }
  }

  for (const event of events) {
    const { kind, sensitive, text = "" } = event;
    if (kind === "key") takeKey(event);
    else if (kind === "pointer") takePointer(event);
    else if (kind === "scroll") add(describeScroll(event));
    else if (kind === "clipboard" && sensitive) add(`Paste or type: ${REDACTED}.`);
    else if (kind === "clipboard" && text) add(`Paste or type: ${redact(text)}.`);
    else begin();
  }
  // A recording can end in the middle of typing or a press, and that step would be lost without
  // this.
  begin();
  return steps;
}
