import type { ComponentType } from "react";
import { Alert, Keyboard } from "react-native";
import { appState } from "#platform/runtime/app-state.ts";
import { UNSEEN_MS } from "../input/second-touch.ts";
import type { ColorScheme } from "../look/overlay-look.ts";
import { asQuestion } from "./as-question.ts";

export interface AlertButton {
  text: string;
  style?: "default" | "cancel" | "destructive";
  /** Has the focus at first, where there is a keyboard. */
  isPreferred?: boolean;
  /** Leads to something to read, and answers nothing. Phones show it like the others. */
  isLink?: boolean;
  /** It allows something: in a browser it is guarded as `GuardedPressable` is, and not just as alerts are. */
  isGuarded?: boolean;
  onPress?: () => void;
}

export interface AlertOptions {
  /** Whether the back button, Escape or a press outside may close the alert. */
  cancelable?: boolean;
  onDismiss?: () => void;
}

/** Returns at once. An alert has at most three buttons; further alerts wait until it is closed. */
export type ShowAlert = (
  title: string,
  message?: string,
  buttons?: AlertButton[],
  options?: AlertOptions,
) => void;

export interface AlertHostProps {
  colorScheme: ColorScheme;
  /** Stands on the button of an alert that was given none. Phones write their own. */
  okLabel: string;
}

type Request = Parameters<ShowAlert>;

const waiting: Request[] = [];
let open: { request: Request; since: number } | undefined;

export const showAlert: ShowAlert = (...request) => {
  waiting.push(request);
  showNext();
};

const isAway = () => appState.current() === "background";

/**
 * The keyboard stays below an alert: the next letters hit a button, or close it from beside it. Each of
 * them begins this time anew. It is short enough for a quick "Open" after a press on a link.
 */
const UNSEEN_BY_TYPIST_MS = 600;

/** Android closes an alert for the next one, and loses one that comes while the app is away. */
function showNext() {
  if (open || isAway()) return;
  const request = waiting.shift();
  if (!request) return;
  const own = { request, since: performance.now() };
  open = own;
  const unseenMs = Keyboard.isVisible() ? UNSEEN_BY_TYPIST_MS : UNSEEN_MS;
  const closing = (then?: () => void) => () => {
    if (open !== own) return;
    open = undefined;
    if (performance.now() - own.since < unseenMs) waiting.unshift(request);
    else then?.();
    showNext();
  };
  const [title, message, buttons = [], options] = request;
  const shown: AlertButton[] = buttons.length > 0 ? buttons : [{ text: "OK" }];
  Alert.alert(
    title,
    message,
    shown.map((button) => ({ ...button, onPress: closing(button.onPress) })),
    { ...options, onDismiss: closing(options?.onDismiss) },
  );
}

/** An alert may be on its way when the app leaves. Shown again, it takes its own place. */
const LOST_WITHIN_MS = 1000;

appState.onChange(() => {
  if (open && isAway() && performance.now() - open.since < LOST_WITHIN_MS) {
    waiting.unshift(open.request);
    open = undefined;
  }
  showNext();
});

export const askAlert = asQuestion(showAlert);

/** Cancels the alerts of a screen that is left. On a phone the back button does that by itself. */
export const dismissAlerts = (): void => {};

/** Stands once in the root layout. The phone's system draws its alerts without it. */
export const AlertHost: ComponentType<AlertHostProps> = () => null;
