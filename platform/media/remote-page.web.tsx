import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from "react";
import type { RemotePageProps } from "./remote-page.tsx";

export type * from "./remote-page.tsx";

/** A frame with a page of another origin shows it and takes mouse and keys, but runs nothing for us. */
export const canRunScriptsIn = (url: string): boolean => URL.parse(url)?.origin === location.origin;

const channel = "window.ReactNativeWebView={postMessage:(text)=>parent.postMessage(text,'/')};";

function runIn(frame: HTMLIFrameElement | null, code: string) {
  const page = frame?.contentDocument; // null for another origin
  if (!page) return;
  const script = Object.assign(page.createElement("script"), { textContent: code });
  page.documentElement.append(script);
  script.remove();
}

/** A frame has no event for a failed load. Of a page of our own origin the status can be read. */
function hasFailed({ contentDocument, contentWindow }: HTMLIFrameElement) {
  if (!contentDocument) return true; // the browser's error page
  const [load] = contentWindow?.performance.getEntriesByType("navigation") ?? [];
  return load !== undefined && "responseStatus" in load && Number(load.responseStatus) >= 400;
}

export function RemotePage({ ref, url, label, interactive, ...page }: RemotePageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const hasLoaded = useRef(false);
  useImperativeHandle(ref, () => ({ run: (script) => runIn(frame.current, script) }));

  const hear = useEffectEvent(({ source, origin, data }: MessageEvent<unknown>) => {
    if (!source || source !== frame.current?.contentWindow) return;
    page.onMessage(typeof data === "string" ? data : JSON.stringify(data), origin);
  });
  const begin = useEffectEvent(page.onLoadStart);

  // A page from the cache may speak before an ordinary effect has run.
  useLayoutEffect(() => {
    begin();
    const listener = (event: MessageEvent<unknown>) => hear(event);
    window.addEventListener("message", listener);
    return () => window.removeEventListener("message", listener);
  }, []);

  function onLoad(loaded: HTMLIFrameElement) {
    const isFirst = !hasLoaded.current;
    hasLoaded.current = true;
    if (isFirst && canRunScriptsIn(url) && hasFailed(loaded)) {
      page.onError();
      return;
    }
    if (!loaded.contentDocument) return;
    loaded.contentWindow?.addEventListener("pagehide", () => {
      if (frame.current) page.onLoadStart(); // it goes on to another page
    });
    for (const script of [channel, page.scriptBeforeContent, page.scriptAfterLoad]) {
      if (script) runIn(loaded, script);
    }
  }

  return (
    <iframe
      ref={frame}
      src={url}
      title={label}
      inert={!interactive}
      // No new windows, and no way to lead the app's own page elsewhere.
      // oxlint-disable-next-line react/iframe-missing-sandbox -- messages need the page's origin
      sandbox="allow-scripts allow-same-origin allow-forms allow-pointer-lock"
      allow="autoplay"
      referrerPolicy="no-referrer"
      onLoad={({ currentTarget }) => onLoad(currentTarget)}
      style={{ flex: 1, width: "100%", minHeight: 0, border: 0 }}
    />
  );
}
