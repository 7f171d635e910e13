import { useEffect, useLayoutEffect, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import { knownMe } from "#client/session/known-me.ts";
import { useI18n } from "#i18n/t.ts";
import { keepAwake } from "#platform/device/keep-awake.ts";
import { accountDisplay } from "#shared/text/display-names.ts";
import { setVoiceBackgroundPlayback } from "../reading/reader.ts";
import { keepStartingBackground, stopCallBackground } from "./call-background.ts";
import { CallCardView } from "./call-card-view.tsx";
import { endCall } from "./call-session.ts";
import { type CallSessionSnapshot, useCallSession } from "./call-store.ts";

/** The card of the call, and what keeps the call alive while the person looks elsewhere. */
export function RunningCall() {
  const call = useCallSession();
  // The error screen, or another tab, can take the app's place. No call goes on without its card.
  useLayoutEffect(() => endCall, []);
  return call ? <CallWithBot key={call.botId} call={call} /> : null;
}

function CallWithBot({ call }: { call: CallSessionSnapshot }) {
  useCallBackground(call);
  return <CallCardView call={call} initial={useAccountInitial()} />;
}

function useCallBackground({ botName, phase }: CallSessionSnapshot) {
  const [isServiceRunning, setServiceRunning] = useState(false);

  useEffect(() => {
    setVoiceBackgroundPlayback(true);
    return () => {
      setVoiceBackgroundPlayback(false);
      void stopCallBackground();
    };
  }, []);

  // Each new phase is a new chance: the person may have allowed the microphone meanwhile.
  useEffect(() => {
    if (isServiceRunning) return undefined;
    const attempts = new AbortController();
    keepStartingBackground(botName, attempts.signal).then(
      (runs) => runs && !attempts.signal.aborted && setServiceRunning(true),
      () => {},
    );
    return () => attempts.abort();
  }, [isServiceRunning, botName, phase]);

  // Without the service, a screen that goes dark would take the microphone with it.
  useEffect(() => (isServiceRunning ? undefined : keepAwake("velmorix-call")), [isServiceRunning]);
}

/** Known since home was loaded, as a rule. Else each call asks until there is an answer. */
function useAccountInitial(): string {
  const { t } = useI18n();
  const [me, setMe] = useState(knownMe);
  const isKnown = me !== undefined;
  useEffect(() => {
    if (!isKnown) rpc("me").then(setMe, () => {});
  }, [isKnown]);
  return (me && accountDisplay(me, t("You")).initial) ?? "";
}
