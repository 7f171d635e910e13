import { type RefObject, useEffect, useRef, useState } from "react";
import type { TextInputInstance } from "react-native";
import { useLatest } from "../hooks/use-latest.ts";

/** The fields of a sheet that hold secrets, by position. */
export type SecretInputs = RefObject<(TextInputInstance | null)[]>;

const REPORT_WAIT_MS = 500;

/**
 * Closes a sheet so that no typed secret stays behind in a native field, where autofill would offer
 * to save it: the fields are emptied first, and the sheet goes once one of them says that it is
 * empty. Lock the fields while `closing`, and hand `endEditing` their text when their editing ends.
 */
export function useSecretSheetClose(inputs: SecretInputs, clear: () => void, dismiss: () => void) {
  const phase = useRef<"open" | "closing" | "closed">("open");
  const [closing, setClosing] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const latestDismiss = useLatest(dismiss);

  useEffect(() => () => clearTimeout(timer.current), []);

  function finish() {
    if (phase.current !== "closing") return;
    phase.current = "closed";
    requestAnimationFrame(() => latestDismiss()());
  }

  function close() {
    if (phase.current !== "open") return;
    phase.current = "closing";
    clear();
    setClosing(true);
    timer.current = setTimeout(finish, REPORT_WAIT_MS);
    for (const input of inputs.current) input?.clear();
    for (const input of inputs.current) input?.blur();
  }

  function endEditing(text: string) {
    if (text === "") finish();
  }

  return { close, closing, endEditing };
}
