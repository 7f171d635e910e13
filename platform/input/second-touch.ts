/** Whoever taps again so soon hasn't seen what is there by now. */
export const UNSEEN_MS = 400;
/** The second tap lands nearer to the first, and the middle of the next control lies further off. */
const NEAR = 24;

interface HostView {
  readonly tagName: string;
  readonly textContent: string | null;
  readonly parentElement: HostView | null;
  /** Where React Native itself looks up what a view was given. */
  readonly __internalInstanceHandle?: {
    stateNode: { canonical?: { currentProps: Record<string, unknown> } } | null;
  };
}

/** What `GestureResponderEvent` says of a touch. */
interface TouchStart {
  target: HostView | number | undefined;
  nativeEvent: { pageX: number; pageY: number; timestamp: number };
}

interface Touch {
  control: HostView | null;
  name: unknown;
  /** The dialog or sheet around it. Each has a window of its own, whose places begin elsewhere. */
  window: HostView | null;
  x: number;
  y: number;
  at: number;
}

let first: Touch | undefined;

/**
 * The second half of a double tap belongs to what the first half has hit. Where something else stands
 * there by now, or the same control has another name, it is to count for nothing.
 */
export function isStraySecondHalf({ target, nativeEvent }: TouchStart): boolean {
  if (typeof target !== "object") return false;
  const control = closest(target, (view) => propOf(view, "onClick") !== undefined);
  const touch = {
    control,
    name: control && (propOf(control, "accessibilityLabel") ?? control.textContent),
    window: closest(target, (view) => view.tagName.includes("Modal")),
    x: nativeEvent.pageX,
    y: nativeEvent.pageY,
    at: nativeEvent.timestamp,
  };
  const isStray =
    first !== undefined &&
    touch.at - first.at < UNSEEN_MS &&
    isSamePlace(touch, first) &&
    (touch.control !== first.control || touch.name !== first.name);
  if (first && isStray) first.at = touch.at;
  else first = touch;
  return isStray;
}

/** After a drag the next touch is a first one again. */
export const forgetFirstHalf = (): void => void (first = undefined);

/** Nobody finds something in a new window so soon. */
const isSamePlace = (one: Touch, other: Touch) =>
  one.window !== other.window || Math.hypot(one.x - other.x, one.y - other.y) < NEAR;

function closest(view: HostView, fits: (view: HostView) => boolean): HostView | null {
  let each: HostView | null = view;
  while (each && !fits(each)) each = each.parentElement;
  return each;
}

const propOf = ({ __internalInstanceHandle: fiber }: HostView, name: string) =>
  fiber?.stateNode?.canonical?.currentProps[name];
