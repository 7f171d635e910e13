import { StyleSheet } from "react-native";
import { useI18n } from "#i18n/t.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { CircleButton } from "./circle-button.tsx";
import type { ThreadComposerProps } from "./types.ts";

interface SendButtonProps extends Pick<
  ThreadComposerProps,
  | "attachmentIds"
  | "botId"
  | "onCall"
  | "isCalling"
  | "voiceStatus"
  | "sending"
  | "send"
  | "startVoiceCall"
> {
  hasText: boolean;
  onFocusChange: (isFocused: boolean) => void;
}

/** With nothing to send, a bot can be called instead. */
export function SendButton({ hasText, onFocusChange, ...props }: SendButtonProps) {
  const { t } = useI18n();
  const { primary, primaryForeground: color } = useMobileTokens();
  const { attachmentIds = [], botId, onCall, voiceStatus, sending, send, startVoiceCall } = props;
  const hasContent = hasText || attachmentIds.length > 0;
  const look = { style: [styles.button, { backgroundColor: primary }] };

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
      onPress={send}
      onFocus={() => onFocusChange(true)}
      onBlur={() => onFocusChange(false)}
    />
  );
}

const styles = StyleSheet.create({
  button: { width: 34, height: 34, margin: 5, borderRadius: 17 },
});
