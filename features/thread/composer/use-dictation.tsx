import { useRef, useState } from "react";
import { View } from "react-native";
import { later } from "#ui/frame/later.tsx";
import type { Draft } from "./draft.ts";
import type { ThreadComposerProps } from "./types.ts";

const PlatformVoiceInput = later(
  async () =>
    (await import("#features/voice/dictation/platform-voice-input.tsx")).PlatformVoiceInput,
  // As wide as the button, which would else take its room from the field.
  () => <View style={{ width: 44 }} />,
);

/** The dictation of managed deployments. Nothing is sent while its text is still to come. */
export function useDictation(draft: Draft, props: ThreadComposerProps) {
  const { botId, voiceStatus, sending, onCall = false } = props;
  const [draftGeneration, setDraftGeneration] = useState(0);
  const [isBusy, setBusy] = useState(false);
  // A press on Send can arrive before the render that disables it.
  const isBusyNow = useRef(false);

  function onBusy(busy: boolean) {
    isBusyNow.current = busy;
    setBusy(busy);
  }

  return {
    isBusy,
    send() {
      if (!isBusyNow.current) props.send();
    },
    cancel: () => setDraftGeneration((count) => count + 1),
    button:
      botId && voiceStatus?.transcription ? (
        <PlatformVoiceInput
          botId={botId}
          draftGeneration={draftGeneration}
          disabled={sending || onCall}
          onBusy={onBusy}
          onText={draft.append}
        />
      ) : null,
  };
}
