/*
 * Plays the system's dialog for the app, which opens it through the native module, and for a test,
 * which reads and presses it through `shown`. One variable holds the open dialog, and each way out
 * of it goes through `close`, which tells the app's callback.
 */
import { fake } from "../device.ts";
import { system } from "./system.ts";

const buttons = ["buttonPositive", "buttonNegative", "buttonNeutral"] as const;
const actions = ["buttonClicked", "dismissed"];

type Dialog = Partial<Record<"title" | "message" | (typeof buttons)[number], string>> & {
  cancelable?: boolean;
};
type OnAction = (action: string, button?: string) => void;

/**
 * The system's alert. As in DialogModule.kt, a new one dismisses the one that is open, and one that
 * comes while the app is away is lost.
 */
export const alerts = fake((device) => {
  let open: { dialog: Dialog; onAction: OnAction; since: number } | undefined;

  function close(...action: Parameters<OnAction>) {
    // Cleared before the callback runs, so that a callback that shows the next alert neither
    // dismisses this one twice nor has its own wiped out.
    const closed = open;
    open = undefined;
    device.enter(() => closed?.onAction(...action));
  }

  device.nativeModule(
    "DialogManagerAndroid",
    {
      showAlert(dialog: Dialog, _onError: unknown, onAction: OnAction) {
        if (system.of({ device }).isAway) return;
        close("dismissed");
        open = { dialog, onAction, since: Date.now() };
      },
    },
    Object.fromEntries([...buttons, ...actions].map((name) => [name, name])),
  );

  function shown() {
    if (!open) return undefined;
    const { dialog, since } = open;
    return {
      since,
      texts: [dialog.title, dialog.message].flatMap((text) => text ?? []),
      buttons: buttons.flatMap((button) => {
        // A missing or an empty label leaves the button out.
        const name = dialog[button];
        return name ? [{ name, press: () => close("buttonClicked", button) }] : [];
      }),
      back: () => (dialog.cancelable ? close("dismissed") : undefined),
    };
  }

  return { shown };
});
