import type { ComponentType } from "react";
import { Alert } from "react-native";
import { asQuestion } from "./as-question.ts";
import type { ColorScheme } from "../look/overlay-look.ts";

export interface AlertButton {
  text: string;
  style?: "default" | "cancel" | "destructive";
  /** Has the focus at first, where there is a keyboard. */
  isPreferred?: boolean;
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

export const showAlert: ShowAlert = (title, message, buttons, options) =>
  // An empty list would leave Android's alert without any button.
  Alert.alert(title, message, buttons?.length === 0 ? undefined : buttons, options);

export const askAlert = asQuestion(showAlert);

/** Cancels the alerts of a screen that is left. On a phone the back button does that by itself. */
export const dismissAlerts = (): void => {};

/** Stands once in the root layout. The phone's system draws its alerts without it. */
export const AlertHost: ComponentType<AlertHostProps> = () => null;
