/*
 * Lets one bot have its own reading voice on this device. The offered voices and the bot's stored
 * voice are loaded together, and only while device voice is on. A new choice shows at once, is
 * then stored, and last of all is heard in a short sample. `chosen` is what the screen shows and
 * `lastSaved` what storage is known to hold, so a failed save can go back to it.
 */
import { useRef, useState } from "react";
import { loadDeviceVoiceEnabled } from "#features/voice/preferences.ts";
import {
  deviceVoices,
  setVoiceForBot,
  voiceForBot,
} from "#features/voice/reading/device-voices.ts";
import { stopVoicePlayback } from "#features/voice/reading/reader.ts";
import { useI18n } from "#i18n/t.ts";
import { deviceSpeech } from "#platform/media/device-speech.ts";
import { allowSpeech } from "#platform/media/speech-permission.ts";
import { createTurns } from "#shared/state/turns.ts";
import { useLoad } from "#ui/hooks/use-load.ts";

/** The voice in which this device reads a bot's replies. A choice is stored at once. */
export function useDeviceVoice(botId: string, name: string) {
  const { t } = useI18n();
  const isOn = useLoad(() => loadDeviceVoiceEnabled().catch(() => false)).data === true;
  // One set of turns lasts for the life of the hook, so that a choice made in a later render still
  // outdates an earlier one.
  const [turns] = useState(createTurns);
  const [chosen, setChosen] = useState<string>();
  const [isSaveFailed, setSaveFailed] = useState(false);
  const lastSaved = useRef<string>(undefined);

  const voices = useLoad(
    async () => {
      const [offered, own] = await Promise.all([deviceVoices(), voiceForBot(botId)]);
      lastSaved.current = own;
      setChosen(own);
      setSaveFailed(false);
      return offered;
    },
    { key: `${botId} ${isOn}`, enabled: isOn, when: "once" },
  );

  async function chooseVoice(identifier: string) {
    // Playback and permission come before the first await, so they still run within the press that
    // made the choice.
    stopVoicePlayback();
    allowSpeech();
    const isLatest = turns.begin();
    setChosen(identifier);
    setSaveFailed(false);
    try {
      await setVoiceForBot(botId, identifier);
    } catch {
      // An older choice that fails must not undo a newer one: pick A, then B, and a late failure
      // of A leaves B shown.
      if (!isLatest()) return;
      setChosen(lastSaved.current);
      setSaveFailed(true);
      return;
    }
    // This is noted even when a newer choice has begun. If A is stored and B then fails, the row
    // goes back to A.
    lastSaved.current = identifier;
    const sample = name.trim()
      ? t("Hi, I'm {name}.", { name: name.trim() })
      : t("Hi, this is how I'll sound.");
    // The choice is stored, whether or not its sample can be spoken.
    await speakSample(sample, identifier, isLatest).catch(() => {});
  }

  const saveError = isSaveFailed ? t("Could not save that voice") : undefined;
  return {
    isOn,
    voices: voices.data ?? [],
    chosen,
    error: voices.error === undefined ? saveError : t("Could not load voices"),
    retry: voices.retry,
    chooseVoice,
  };
}

async function speakSample(text: string, voice: string, isLatest: () => boolean) {
  // The turn is checked again after the stop, since another voice may have been picked while it
  // ran.
  if (isLatest()) await deviceSpeech.stop();
  if (isLatest()) await deviceSpeech.speak(text, voice);
}
