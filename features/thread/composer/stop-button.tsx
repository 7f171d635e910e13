/*
 * Shows Stop by way of PassingButton and drops a press that `isDoubleTap` finds too close to the
 * moment the button appeared. That moment is taken once for each mount, so the guard starts anew
 * only when the parent removes the button and renders it again.
 */
import { useLayoutEffect, useRef } from "react";
import { useI18n } from "#i18n/t.ts";
import { isDoubleTap } from "#ui/controls/double-tap.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { PassingButton, type PassingButtonProps } from "./passing-button.tsx";
import type { ThreadComposerProps } from "./types.ts";

type StopButtonProps = Pick<ThreadComposerProps, "sending" | "stop"> &
  Pick<PassingButtonProps, "styles" | "onGoneWithFocus">;

export function StopButton({ sending, stop, styles, onGoneWithFocus }: StopButtonProps) {
  const { t } = useI18n();
  const { foreground: color } = useMobileTokens();
  // Infinity stands for "not yet on screen", until the layout effect puts in the real time. A ref
  // will do, since only the press handler reads it.
  const appearedAt = useRef(Infinity);
  useLayoutEffect(() => {
    // Often long after Send was pressed, and just where a second press on it goes.
    appearedAt.current = performance.now();
  }, []);
  return (
    <PassingButton
      label={t("Stop")}
      icon={{ ios: "stop.fill", android: "stop", size: 18, color }}
      disabled={sending}
      onPress={() => (isDoubleTap(appearedAt.current) ? undefined : stop())}
      onGoneWithFocus={onGoneWithFocus}
      styles={styles}
    />
  );
}
