import { type ComputerKeyboardChange, computerKeyboardChanges } from "./keyboard-commands.ts";

const BACKSPACE_ECHO_MS = 50;

/**
 * Reads what was typed from the events of the hidden field. One press of Backspace comes as a key
 * and as a change of the text, in either order, and in an empty field as a key alone.
 */
export function createFieldChanges() {
  let text = "";
  let deletedAt: number | undefined;
  let isBackspacePending = false;
  return {
    length: () => text.length,
    textChanged(next: string): ComputerKeyboardChange {
      const change = computerKeyboardChanges(text, next);
      text = next;
      if (change.backspaces > 0) deletedAt = isBackspacePending ? undefined : Date.now();
      isBackspacePending = false;
      return change;
    },
    backspacePressed(): ComputerKeyboardChange {
      const isEcho = deletedAt !== undefined && Date.now() - deletedAt < BACKSPACE_ECHO_MS;
      deletedAt = undefined;
      if (!isEcho && text) isBackspacePending = true;
      return { backspaces: isEcho || text ? 0 : 1, text: "" };
    },
  };
}
