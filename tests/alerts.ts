import { act, waitFor } from "@testing-library/react";
import { beforeEach, expect } from "vitest";
import type { AlertButton, ShowAlert } from "#platform/controls/alert.tsx";
import { asQuestion } from "../platform/controls/as-question.ts";

/*
 * Stands in for the system's alerts:
 *
 *   vi.mock("#platform/controls/alert.tsx", () => import("#tests/alerts.ts"));
 *   import { alerts, answerAlert } from "#tests/alerts.ts";
 */

/** The alerts that are open, oldest first. */
export const alerts: { title: string; message: string | undefined; buttons: AlertButton[] }[] = [];

beforeEach(() => void alerts.splice(0));

export const showAlert: ShowAlert = (title, message, buttons = [], options = {}) => {
  const alert = { title, message, buttons };
  alerts.push(alert);
  options.signal?.addEventListener("abort", () => {
    if (alerts.includes(alert)) alerts.splice(alerts.indexOf(alert), 1);
    options.onDismiss?.();
  });
};

export const askAlert = asQuestion(showAlert);

/** Waits for an alert with this title and presses one of its buttons. */
export async function answerAlert(title: string, button: string) {
  await waitFor(() => expect(alerts[0]?.title).toBe(title));
  const pressed = alerts.shift()?.buttons.find(({ text }) => text === button);
  if (!pressed) throw new Error(`"${title}" has no button "${button}"`);
  await act(async () => pressed.onPress?.());
}
