import { type Ref, useImperativeHandle, useRef } from "react";
import { StyleSheet, View } from "react-native";
import { WebView } from "react-native-webview";

export interface RemotePageHandle {
  /** Runs the script in whichever page is shown now. */
  run: (script: string) => void;
}

/** Shows a page of a server. For another address, give the component another key. */
export interface RemotePageProps {
  ref?: Ref<RemotePageHandle>;
  url: string;
  label: string;
  /** Else the page takes no touches and is hidden from screen readers. */
  interactive: boolean;
  /** A browser can only run it once the page has loaded. */
  scriptBeforeContent?: string | undefined;
  scriptAfterLoad?: string | undefined;
  /** What a page hands to `window.ReactNativeWebView.postMessage`, with its address or origin. */
  onMessage: (text: string, sender: string) => void;
  onLoadStart: () => void;
  /** The page could not be loaded, or came with an HTTP error. */
  onError: () => void;
  onRendererLost: () => void;
}

export const canRunScriptsIn = (_url: string): boolean => true;

export function RemotePage({ ref, url, label, interactive, ...page }: RemotePageProps) {
  const view = useRef<WebView<object>>(null);
  useImperativeHandle(ref, () => ({ run: (script) => view.current?.injectJavaScript(script) }));
  return (
    <View
      pointerEvents={interactive ? "auto" : "none"}
      importantForAccessibility={interactive ? "auto" : "no-hide-descendants"}
      accessibilityElementsHidden={!interactive}
      style={styles.page}
    >
      <WebView<object>
        ref={view}
        source={{ uri: url }}
        accessibilityLabel={label}
        injectedJavaScriptBeforeContentLoaded={page.scriptBeforeContent}
        injectedJavaScript={page.scriptAfterLoad}
        onMessage={({ nativeEvent }) => page.onMessage(nativeEvent.data, nativeEvent.url)}
        onLoadStart={() => page.onLoadStart()}
        // Without a handler the library would log the event, and with it the address.
        onError={() => page.onError()}
        onHttpError={() => page.onError()}
        onRenderProcessGone={() => page.onRendererLost()}
        onContentProcessDidTerminate={() => page.onRendererLost()}
        originWhitelist={["*"]}
        mixedContentMode="always"
        mediaPlaybackRequiresUserAction={false}
        allowsInlineMediaPlayback
        domStorageEnabled
        setSupportMultipleWindows={false}
        scrollEnabled={false}
        bounces={false}
        overScrollMode="never"
        style={styles.page}
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: "transparent" } });
