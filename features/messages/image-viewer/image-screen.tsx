import { useState } from "react";
import { StyleSheet, View } from "react-native";
import {
  initialWindowMetrics,
  SafeAreaProvider,
  SafeAreaView,
  useSafeAreaInsets,
} from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import type { PixelSize } from "#platform/media/image-size.ts";
import { useCallRoom } from "#ui/frame/call-room.ts";
import { useLeaveTo } from "#ui/frame/leave-screen.ts";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { openChat } from "#ui/frame/open-chat.ts";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { imageArtifactPreview, requestKey } from "../artifacts/artifact-cache.ts";
import { CenteredNotice, CenteredSpinner } from "../artifacts/centered-notice.tsx";
import { FILE_BAR_HEIGHT, FileBar } from "../artifacts/file-bar.tsx";
import { fitImageSize } from "../artifacts/image-fit.ts";
import { useShareArtifact } from "../artifacts/use-share-artifact.ts";
import type { ArtifactViewerProps } from "../types.ts";
import { ZoomableImage } from "./zoomable-image.tsx";

export function ImageScreen() {
  const params = useRouteParams();
  const param = (name: string) => [params[name]].flat()[0] ?? "";
  const groupId = param("groupId");
  const threadTarget = groupId ? { groupId } : { botId: param("botId") };
  const leave = useLeaveTo(() => openChat(threadTarget, { replace: true }));
  if (!param("artifactId")) return <NotFoundScreen />;
  return (
    // A screen that covers the window has other insets than the one below it.
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <ImageArtifactViewer
        threadTarget={threadTarget}
        target={{
          artifactId: param("artifactId"),
          name: param("name"),
          mimeType: param("mimeType") || "image/png",
        }}
        onClose={leave}
      />
    </SafeAreaProvider>
  );
}

function ImageArtifactViewer({ threadTarget, target, onClose }: ArtifactViewerProps) {
  const { artifactId, name, mimeType } = target;
  const { t } = useI18n();
  const { background } = useMobileTokens();
  const { share } = useShareArtifact(threadTarget, target, t("Could not share image"));
  const callRoom = useCallRoom(useSafeAreaInsets().top + FILE_BAR_HEIGHT);
  const [box, setBox] = useState<PixelSize>();
  const [brokenUri, setBrokenUri] = useState<string>();
  const failure = t("Could not load image");
  const image = useLoad(() => imageArtifactPreview(threadTarget, artifactId, mimeType), {
    key: requestKey(threadTarget, artifactId, mimeType),
    when: "once",
    fallback: failure,
  });
  const { data } = image;
  const error = data && data.uri === brokenUri ? failure : image.error;

  function retry() {
    setBrokenUri(undefined);
    image.retry();
  }

  return (
    <SafeAreaView style={[styles.page, { backgroundColor: background }]}>
      <FileBar name={name} closeLabel={t("Close image")} onShare={share} onClose={onClose} />
      <View
        style={[styles.stage, { marginTop: callRoom }]}
        onLayout={({ nativeEvent: { layout } }) => {
          const { width, height } = layout;
          if (width > 0 && height > 0) setBox({ width, height });
        }}
      >
        {error ? (
          <CenteredNotice text={error} onRetry={retry} />
        ) : data && box ? (
          <ZoomableImage
            uri={data.uri}
            label={name}
            displayed={fitImageSize(data.size, box.width, box.height)}
            box={box}
            onClose={onClose}
            onError={() => setBrokenUri(data.uri)}
          />
        ) : (
          <CenteredSpinner label={t("Loading image…")} />
        )}
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, stage: { flex: 1, overflow: "hidden" } });
