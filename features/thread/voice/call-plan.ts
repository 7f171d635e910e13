import type { VoiceStatus } from "#contract/models/voice.ts";
import { t } from "#i18n/t.ts";
import { abortableDelay } from "#shared/net/cancellation.ts";
import { displayName } from "#shared/text/display-names.ts";

export type VoiceCallPlan =
  /** The deployment is managed, and has calls of its own. */
  | { kind: "unavailable" }
  /** Nothing can speak. */
  | { kind: "settings" }
  /** Nothing can hear. */
  | { kind: "dictation" }
  | { kind: "device" | "provider"; transcribe: boolean };

export interface CallPlanSources {
  managed: boolean;
  loadDeviceVoiceEnabled: () => Promise<boolean>;
  /** May ask for a permission, so it is called only when the answer counts. */
  dictationAvailable: () => Promise<boolean>;
  loadVoiceStatus: () => Promise<Pick<VoiceStatus, "managed" | "ready" | "transcribe">>;
}

/** How a hands-free call would speak and hear. Fails when the voice status can't be loaded. */
export async function resolveVoiceCallPlan(sources: CallPlanSources): Promise<VoiceCallPlan> {
  if (sources.managed) return { kind: "unavailable" };
  const isOnDevice = await sources.loadDeviceVoiceEnabled().catch(() => true);
  if (isOnDevice && (await sources.dictationAvailable()))
    return { kind: "device", transcribe: false };
  const { managed, ready, transcribe } = await sources.loadVoiceStatus();
  if (managed) return { kind: "unavailable" };
  if (!ready) return { kind: isOnDevice ? "dictation" : "settings" };
  const canHear = transcribe || (!isOnDevice && (await sources.dictationAvailable()));
  return canHear ? { kind: "provider", transcribe } : { kind: "dictation" };
}

export const probeProviderTranscribe = (loadVoiceStatus: CallPlanSources["loadVoiceStatus"]) =>
  loadVoiceStatus().then(
    ({ ready, transcribe }) => ready && transcribe,
    () => false,
  );

const NAME_TIMEOUT_MS = 500;

/** The person's first name, if it is known soon. */
export async function loadCallCallerName(
  loadMe: () => Promise<{ name: string }>,
): Promise<string | undefined> {
  const settled = new AbortController();
  const timeout = abortableDelay(NAME_TIMEOUT_MS, settled.signal);
  const me = await Promise.race([loadMe(), timeout]).catch(() => {});
  settled.abort();
  return displayName(me?.name ?? "", "").split(/\s+/, 1)[0] || undefined;
}

/** On arrival, the person has just been put through from another bot. */
export function callGreeting(bot: string, name: string | undefined, isArrival: boolean): string {
  if (!name) return isArrival ? t("{bot} here.", { bot }) : t("Hello, {bot} here.", { bot });
  return isArrival
    ? t("{bot} here. Hi {name}.", { bot, name })
    : t("Hello {name}, {bot} here.", { bot, name });
}
