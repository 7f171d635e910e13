export type ComputerKeyName =
  | "Return"
  | "Backspace"
  | "Escape"
  | "Tab"
  | "ArrowLeft"
  | "ArrowDown"
  | "ArrowUp"
  | "ArrowRight";

/** What the screen's page is told to type. */
export type ComputerKeyboardCommand =
  | { type: "text"; text: string }
  | { type: "key"; name: ComputerKeyName; control?: true }
  | { type: "backspace"; count: number }
  | { type: "char"; text: string; control: true };

export interface ComputerKeyboardChange {
  backspaces: number;
  text: string;
}

export const keyCommand = (name: ComputerKeyName, control: boolean): ComputerKeyboardCommand =>
  control ? { type: "key", name, control } : { type: "key", name };

/** Only what happens at the end of the text counts: the remote caret may be anywhere by now. */
export function computerKeyboardChanges(before: string, after: string): ComputerKeyboardChange {
  if (after.startsWith(before)) return { backspaces: 0, text: after.slice(before.length) };
  const removed = before.startsWith(after) ? before.slice(after.length) : "";
  return { backspaces: Array.from(removed).length, text: "" };
}

/** A latched Ctrl goes with the first key or character alone. */
export function commandsForKeyboardChange(
  { backspaces, text }: ComputerKeyboardChange,
  isControlLatched: boolean,
): ComputerKeyboardCommand[] {
  const commands: ComputerKeyboardCommand[] = [];
  const hasControl = () => isControlLatched && commands.length === 0;
  let count = backspaces;
  if (count > 0 && hasControl()) {
    commands.push(keyCommand("Backspace", true));
    count -= 1;
  }
  if (count > 0) commands.push({ type: "backspace", count });
  for (const character of text.replaceAll(/\r\n?/g, "\n")) {
    const last = commands.at(-1);
    if (character === "\n") commands.push(keyCommand("Return", hasControl()));
    else if (hasControl()) commands.push({ type: "char", text: character, control: true });
    else if (last?.type === "text") last.text += character;
    else commands.push({ type: "text", text: character });
  }
  return commands;
}

/** Holds commands back until the page can take them. `push` and `ready` return those to run now. */
export function createComputerKeyboardBridge() {
  const held: ComputerKeyboardCommand[] = [];
  let isReady = false;
  return {
    push(command: ComputerKeyboardCommand): ComputerKeyboardCommand[] {
      if (isReady) return [command];
      held.push(command);
      return [];
    },
    ready(): ComputerKeyboardCommand[] {
      isReady = true;
      return held.splice(0);
    },
    isReady: () => isReady,
  };
}
