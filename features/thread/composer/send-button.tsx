/*
 * One button with two roles: it sends what the composer holds, or offers a call to the bot while
 * there is nothing to send. Both roles render a CircleButton at the same place without a key, so
 * React keeps one instance when they swap. Only the Send role reports its focus to the parent.
 */
import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { CircleButton } from "./circle-button.tsx";
import type { ThreadComposerProps } from "./types.ts";

interface SendButtonProps extends Pick<
  ThreadComposerProps,
  "botId" | "onCall" | "isCalling" | "voiceStatus" | "sending" | "send" | "startVoiceCall"
> {
  hasContent: boolean;
  /** Only Send shows it: Call would blink with each message. */
  isResting: boolean;
  onFocusChange: (isFocused: boolean) => void;
}

/** With nothing to send, a bot can be called instead. */
export function SendButton({ hasContent, isResting, onFocusChange, ...props }: SendButtonProps) {
  const { t } = useI18n();
  const { primary, primaryForeground: color } = useMobileTokens();
  const { botId, onCall, voiceStatus, sending, send, startVoiceCall } = props;
  // With its margin of 5 on each side the button of 34 points takes up 44.
  const look = { style: [styles.button, { backgroundColor: primary }] };

  // If one of these conditions fails, Send stays in place and is disabled while empty, for example
  // during a call or when there is no bot to ring.
  if (!hasContent && botId && !onCall && !voiceStatus?.managed) {
    return (
      <CircleButton
        {...look}
        label={t("Call")}
        icon={{ ios: "waveform", android: "pulse-outline", size: 18, color }}
        isBusy={props.isCalling}
        onPress={startVoiceCall}
      />
    );
  }
  return (
    <CircleButton
      {...look}
      label={t("Send")}
      icon={{ ios: "arrow.up", android: "arrow-up", size: 18, color }}
      disabled={sending || !hasContent}
      isResting={isResting}
      onPress={send}
      onFocus={() => onFocusChange(true)}
      onBlur={() => onFocusChange(false)}
    />
  );
}

const styles = StyleSheet.create({
  button: { width: 34, height: 34, margin: 5, borderRadius: 17 },
});
