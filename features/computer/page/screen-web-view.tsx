import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from "react";
import { useI18n } from "#i18n/t.ts";
import { RemotePage, type RemotePageHandle } from "#platform/media/remote-page.tsx";
import type { ScreenPageState } from "#shared/computer/screen-reconnect.ts";
import {
  computerKeyboardReadyProbe,
  NATIVE_COMPUTER_KEYBOARD_BOOT,
  onlyAtOrigin,
} from "../keyboard/keyboard-scripts.ts";
import { fromScreenPage, screenPageMessage, type ScreenPageReport } from "./screen-page.ts";
import { isProxiedScreenPage, retainScreenSource, screenConnectionId } from "./screen-url.ts";

/** A proxied page that has neither connected nor given up by then has failed. */
export const SCREEN_PAGE_SILENCE_MS = 15_000;

export interface ScreenPageEvents {
  onScreenState: (state: ScreenPageState, report?: ScreenPageReport) => void;
  onLoadStart: () => void;
  onError: () => void;
  onRendererLost: () => void;
}

export interface ScreenWebViewProps extends ScreenPageEvents {
  url: string;
  interactive: boolean;
  /** The person is in control, and the app's own bar supplies the keys. */
  nativeKeyboard?: boolean;
  keyboardSession?: string;
  /** Its scripts run only while the view shows a page of the origin of `url`. */
  webViewRef?: Ref<RemotePageHandle>;
  onKeyboardMessage?: (text: string) => void;
}

/** Shows a screen's page and passes on what it says. What follows from that is the screen's matter. */
export function ScreenWebView({ url, ...props }: ScreenWebViewProps) {
  const [retained, setRetained] = useState(url);
  const source = retainScreenSource(retained, url);
  if (source !== retained) setRetained(source);
  const identity = `${props.nativeKeyboard ? "keys" : "view"}:${source}`;
  return <LoadedPage key={identity} url={source} {...props} />;
}

function LoadedPage({ url, nativeKeyboard, keyboardSession, ...props }: ScreenWebViewProps) {
  const { webViewRef, onScreenState } = props;
  const { t } = useI18n();
  const page = useRef<RemotePageHandle>(null);
  const hasReported = useRef(false);
  // A page that goes on to another one has to report again.
  const [loads, setLoads] = useState(0);
  const fail = useEffectEvent(() => {
    if (!hasReported.current) onScreenState("failed");
  });

  useImperativeHandle(webViewRef, () => ({
    run: (script) => page.current?.run(onlyAtOrigin(url, script)),
  }));

  useEffect(() => {
    if (!isProxiedScreenPage(url)) return undefined;
    const timer = setTimeout(() => fail(), SCREEN_PAGE_SILENCE_MS);
    return () => clearTimeout(timer);
  }, [url, loads]);

  function beginLoad() {
    hasReported.current = false;
    setLoads((count) => count + 1);
    props.onLoadStart();
  }

  function hear(text: string, sender: string) {
    const isGone = !page.current;
    if (isGone || !fromScreenPage(sender, url)) return;
    const message = screenPageMessage(text);
    if (!message) {
      if (nativeKeyboard) props.onKeyboardMessage?.(text);
      return;
    }
    const { state, report } = message;
    const connectionId = screenConnectionId(url);
    if (connectionId !== null && report?.id !== connectionId) return;
    if (state !== "loading" && state !== "connecting") hasReported.current = true;
    onScreenState(state, connectionId === null ? undefined : report);
  }

  const probe =
    nativeKeyboard && keyboardSession ? computerKeyboardReadyProbe(keyboardSession) : undefined;
  return (
    <RemotePage
      ref={page}
      url={url}
      label={t("Computer")}
      interactive={props.interactive}
      scriptBeforeContent={nativeKeyboard ? NATIVE_COMPUTER_KEYBOARD_BOOT : undefined}
      scriptAfterLoad={probe}
      onMessage={hear}
      onLoadStart={beginLoad}
      onError={props.onError}
      onRendererLost={props.onRendererLost}
    />
  );
}
