import { router } from "expo-router";
import { rpc } from "#client/api/rpc.ts";
import { setCallProviderTranscribe, startCall } from "#features/voice/call/call-session.ts";
import type { CallStartOptions } from "#features/voice/call/call.ts";
import { available } from "#features/voice/call/recognizer.ts";
import { preloadCallViews } from "#features/voice/hosts.tsx";
import { loadDeviceVoiceEnabled } from "#features/voice/preferences.ts";
import { t } from "#i18n/t.ts";
import { showAlert } from "#platform/controls/alert.tsx";
import {
  callGreeting,
  loadCallCallerName,
  probeProviderTranscribe,
  resolveVoiceCallPlan,
} from "./call-plan.ts";

export interface CallToPlace {
  /** Asked at the last moment: a chat that has just opened may not know its bot's look yet. */
  callee: () => Omit<CallStartOptions, "transcribe" | "greeting">;
  isArrival: boolean;
  /** False once the person has left the bot's chat: the attempt then ends without a word. */
  isWanted: () => boolean;
  onPlatformCall: () => void;
}

const loadVoiceStatus = () => rpc("voice/status");
const openVoiceSettings = () => router.navigate("/voice");
const sayNoRealtime = () => showAlert("管理员尚未启用实时通话");

/** Starts the kind of call that this server and device can hold, or says what is missing. */
export async function placeCall(call: CallToPlace): Promise<void> {
  try {
    const me = await rpc("me");
    await (me.commercialMode ? placeRealtimeCall(call) : placeHandsFreeCall(call, me));
  } catch {
    // The settings say what is wrong, also when the server is away.
    if (call.isWanted()) openVoiceSettings();
  }
}

async function placeRealtimeCall({ isWanted, onPlatformCall }: CallToPlace) {
  const { realtime } = await loadVoiceStatus();
  if (!isWanted()) return;
  if (realtime) onPlatformCall();
  else sayNoRealtime();
}

async function placeHandsFreeCall(
  { callee, isArrival, isWanted }: CallToPlace,
  me: { name: string },
) {
  const planning = resolveVoiceCallPlan({
    managed: false,
    loadDeviceVoiceEnabled,
    dictationAvailable: available,
    loadVoiceStatus,
  });
  const naming = loadCallCallerName(async () => me);
  const [plan, name] = await Promise.all([planning, naming, preloadCallViews()]);
  if (!isWanted()) return;
  if (plan.kind === "unavailable") sayNoRealtime();
  else if (plan.kind === "settings") openVoiceSettings();
  else if (plan.kind === "dictation") sayNoTranscription();
  else {
    const options = callee();
    const greeting = callGreeting(options.botName, name, isArrival);
    const callId = startCall({ ...options, greeting, transcribe: plan.transcribe });
    if (plan.kind === "device") void allowClipsLater(callId);
  }
}

/** For when the device's recognizer gives up in the middle of the call. */
async function allowClipsLater(callId: string) {
  if (await probeProviderTranscribe(loadVoiceStatus)) setCallProviderTranscribe(true, callId);
}

function sayNoTranscription() {
  showAlert(
    t("Calls need transcription"),
    t("Allow speech recognition in Settings, or connect ElevenLabs, OpenAI, or Fish Audio."),
    [
      { text: t("Not now"), style: "cancel" },
      { text: t("Open Voice"), onPress: openVoiceSettings },
    ],
  );
}
