import { holdMobileAudio } from "#client/audio/audio-owner.ts";
import { errorText } from "#client/errors/error-text.ts";
import { normalizeUiLocale } from "#i18n/locale.ts";
import { t } from "#i18n/t.ts";
import { deviceSpeech } from "#platform/media/device-speech.ts";
import { withAbort } from "#shared/net/cancellation.ts";
import { toUtterances } from "#shared/voice/utterances.ts";
import { writtenLanguage } from "#shared/voice/written-language.ts";
import { deviceTag, voiceForBot } from "./device-voices.ts";

/** Where the app lacks the device's language, its interface is in English. */
const hasInterfaceIn = (tag: string) => tag.startsWith(normalizeUiLocale(tag).slice(0, 2));

let latestStop: Promise<void> = Promise.resolve();

/** Resolves when the device has obeyed the latest request to stop. */
export const deviceSilence = () => latestStop;

function silence() {
  latestStop = deviceSpeech.stop().catch(() => {});
}

/** False when the text holds nothing to say. An abort silences the device and fails the reading. */
export async function speakOnDevice(text: string, botId: string | undefined, signal: AbortSignal) {
  const utterances = toUtterances(text);
  if (utterances.length === 0) return false;
  const releaseAudio = holdMobileAudio();
  signal.addEventListener("abort", silence);
  try {
    // The bots' voices speak the device's language. For another, and without a voice of its own, the
    // bot has a default one.
    const own = deviceTag();
    const written = writtenLanguage(utterances.join(" "), own);
    const hasOwnVoice = botId !== undefined && (written === undefined || written === own);
    const voice = hasOwnVoice ? await voiceForBot(botId).catch(() => undefined) : undefined;
    // In a browser that one speaks the interface's language, unless it's told another.
    const language = written === own && hasInterfaceIn(own) ? undefined : written;
    if (!signal.aborted) silence();
    await latestStop;
    for (const utterance of utterances) {
      if (signal.aborted) break;
      // Not every engine reports the end of speech that was stopped.
      await withAbort(deviceSpeech.speak(utterance, voice, language), signal);
    }
    return true;
  } catch (error) {
    throw new Error(errorText(error, t("Could not play that clip.")), { cause: error });
  } finally {
    signal.removeEventListener("abort", silence);
    releaseAudio();
  }
}
