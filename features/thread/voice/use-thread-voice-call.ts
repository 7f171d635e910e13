import { useNavigation } from "expo-router";
import { useEffect, useEffectEvent } from "react";
import { useI18n } from "#i18n/t.ts";
import { allowSpeech } from "#platform/media/speech-permission.ts";
import { openChat } from "#ui/frame/open-chat.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLatest } from "#ui/hooks/use-latest.ts";
import type { Cell } from "../history/types.ts";
import { ringOnArrival, takeRingOnArrival, useRing } from "../send/ring-on-arrival.ts";
import { findSwitchTarget } from "../send/switch-target.ts";
import type { CallToPlace } from "./place-call.ts";

interface NamedBot {
  id: string;
  name: string;
}

export interface ThreadVoiceCallOptions {
  botId: string | undefined;
  readOnly: boolean;
  /** The chat is open, and its space is the selected one. */
  focused: boolean;
  displayName: string;
  look: { color: string; avatarSet?: string | undefined } | undefined;
  mentionBotsRef: Cell<readonly NamedBot[]>;
  /** Opens the realtime call of a managed deployment. */
  onPlatformCall: () => void;
}

const placeCall = async (call: CallToPlace) => (await import("./place-call.ts")).placeCall(call);

export function useThreadVoiceCall(options: ThreadVoiceCallOptions) {
  const { botId, readOnly, focused, mentionBotsRef, onPlatformCall } = options;
  const { t } = useI18n();
  const navigation = useNavigation();
  const starting = useAction();
  const latest = useLatest(options);

  /** A call outlasts this screen: it gives way to the other chat only while it is the open one. */
  function openBotChat({ id, name }: NamedBot, isRinging: boolean) {
    if (isRinging) ringOnArrival(id);
    openChat({ botId: id, name }, { replace: navigation.isFocused() });
  }

  function switchBot(heard: string) {
    const bot = findSwitchTarget(heard, mentionBotsRef.current);
    if (!bot || bot.id === botId) return undefined;
    return { name: bot.name, ring: () => openBotChat(bot, true) };
  }

  function startVoiceCall(isArrival = false) {
    if (readOnly || !botId) return;
    allowSpeech();
    const callee = () => {
      const { displayName: botName, look } = latest();
      return { botId, botName, botColor: look?.color, botAvatarSet: look?.avatarSet, switchBot };
    };
    const isWanted = () => navigation.isFocused() && latest().botId === botId;
    void starting.run(() => placeCall({ callee, isArrival, isWanted, onPlatformCall }), {
      alert: t("Call"),
    });
  }

  // The chat may also have been open already when its bot was asked for.
  const ring = useRing();
  const ringNow = useEffectEvent(() => startVoiceCall(true));
  useEffect(() => {
    if (focused && botId && ring?.botId === botId && takeRingOnArrival(botId)) ringNow();
  }, [ring, focused, botId]);

  return { startVoiceCall, isCalling: starting.isBusy, openBotChat };
}
