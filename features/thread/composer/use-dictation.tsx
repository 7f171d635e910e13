import { type ComponentRef, type RefObject, useRef, useState } from "react";
import { type TextInput, View } from "react-native";
import { textField } from "#platform/input/text-field.ts";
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
export function useDictation(
  draft: Draft,
  field: RefObject<ComponentRef<typeof TextInput> | null>,
  props: ThreadComposerProps & { isResting: boolean },
) {
  const { botId, voiceStatus, sending, onCall = false } = props;
  const [draftGeneration, setDraftGeneration] = useState(0);
  const [isBusy, setBusy] = useState(false);
  // A press on Send can arrive before the render that disables it.
  const isBusyNow = useRef(false);
  /** Since the recording has begun or ended. */
  const isWriting = useRef<() => boolean>(() => false);

  function onBusy(busy: boolean) {
    isBusyNow.current = busy;
    isWriting.current = draft.noteWriting();
    setBusy(busy);
  }

  function onText(text: string) {
    const writes = isWriting.current();
    draft.append(text, writes);
    // Below the last visible line, the text would seem not to have come.
    if (!writes) setTimeout(() => textField.showEnd(field.current));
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
          isResting={props.isResting}
          onBusy={onBusy}
          onText={onText}
        />
      ) : null,
  };
}
