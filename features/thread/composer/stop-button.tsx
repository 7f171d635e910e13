import { useEffectEvent, useLayoutEffect, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { CircleButton } from "./circle-button.tsx";
import { isDoubleTap } from "./double-tap.ts";
import type { ThreadComposerProps } from "./types.ts";

interface StopButtonProps extends Pick<ThreadComposerProps, "sending" | "stop" | "styles"> {
  /** The button goes when the work ends, and a key may have brought the focus to it. */
  onGoneWithFocus: () => void;
}

export function StopButton({ sending, stop, styles, onGoneWithFocus }: StopButtonProps) {
  const { t } = useI18n();
  const { foreground } = useMobileTokens();
  const isFocused = useRef(false);
  const appearedAt = useRef(Infinity);
  const handOnFocus = useEffectEvent(() => {
    if (isFocused.current) onGoneWithFocus();
  });
  useLayoutEffect(() => {
    // Often long after Send was pressed, and just where a second press on it goes.
    appearedAt.current = performance.now();
    return () => handOnFocus();
  }, []);
  return (
    <View style={[layout.circle, styles.composerFill]}>
      <CircleButton
        label={t("Stop")}
        icon={{ ios: "stop.fill", android: "stop", size: 18, color: foreground }}
        disabled={sending}
        onPress={() => (isDoubleTap(appearedAt.current) ? undefined : stop())}
        onFocus={() => (isFocused.current = true)}
        onBlur={() => (isFocused.current = false)}
        style={styles.circleButton}
      />
    </View>
  );
}

const layout = StyleSheet.create({ circle: { width: 44, height: 44, borderRadius: 22 } });
