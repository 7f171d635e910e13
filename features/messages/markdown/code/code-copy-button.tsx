/*
 * A button that copies the code it is given and then shows a checkmark and "Copied" for two
 * seconds. The state changes only after the copy has succeeded.
 */
import { useEffect, useRef, useState } from "react";
import { Pressable, StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { copyText } from "#platform/device/clipboard.ts";
import { NativeSymbol } from "#ui/controls/symbol.tsx";
import { useMobileTokens } from "#ui/theme/appearance.ts";

const COPIED_MS = 2_000;

export function CodeCopyButton({ code }: { code: string }) {
  const { t } = useI18n();
  const { mutedForeground } = useMobileTokens();
  const [isCopied, setIsCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Keeps the timer from setting state after the button is gone.
  useEffect(() => () => clearTimeout(timer.current), []);

  async function copy() {
    // When copying reports failure, the label stays as it was.
    if (!(await copyText(code))) return;
    // A second press starts the time anew. Without this, presses at 0 and 1.5 seconds would end
    // the message at 2 seconds instead of 3.5.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsCopied(false), COPIED_MS);
    setIsCopied(true);
  }

  return (
    <Pressable
      role="button"
      aria-label={isCopied ? t("Copied") : t("Copy code")}
      hitSlop={2}
      onPress={() => void copy()}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <NativeSymbol
        ios={isCopied ? "checkmark" : "doc.on.doc"}
        android={isCopied ? "checkmark" : "copy-outline"}
        size={15}
        color={mutedForeground}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 40,
    height: 40,
    paddingEnd: 10,
    alignItems: "flex-end",
    justifyContent: "center",
  },
  pressed: { opacity: 0.6 },
});
