/*
 * Draws a small square picture for a photo that is replied to, or nothing. The outer component
 * turns away what can't be requested and builds the request; the inner one loads the picture's
 * address and draws it. Until the address arrives the square stands there in the muted colour.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { Picture } from "#platform/media/picture.tsx";
import type { ReplyAttachment } from "#shared/thread/replies.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { type ArtifactRequest, imageArtifactUri, requestKey } from "./artifact-cache.ts";

const SIZE = 32;

export interface ReplyThumbnailProps {
  attachment: ReplyAttachment | undefined;
  threadTarget?: ThreadTarget | undefined;
}

/** The small picture of a photo that is replied to. One that can't be shown leaves no gap. */
export function ReplyThumbnail({ attachment, threadTarget = {} }: ReplyThumbnailProps) {
  // Without a bot or a group there is no thread to ask, which is also how the empty default target
  // ends.
  if (attachment?.kind !== "image" || !(threadTarget.botId ?? threadTarget.groupId)) return null;
  const request: ArtifactRequest = [threadTarget, attachment.artifactId, attachment.mimeType];
  // The key mounts a new thumbnail for another request. Otherwise `isBroken` would carry over from
  // the picture before.
  return <Thumbnail key={requestKey(...request)} request={request} />;
}

function Thumbnail({ request }: { request: ArtifactRequest }) {
  const { muted } = useMobileTokens();
  const { data: uri, error } = useLoad(() => imageArtifactUri(...request), { when: "once" });
  const [isBroken, setBroken] = useState(false);
  if (error || isBroken) return null;
  return (
    <View accessibilityIgnoresInvertColors style={[styles.square, { backgroundColor: muted }]}>
      {uri ? (
        <Picture source={uri} size={SIZE} fit="cover" onError={() => setBroken(true)} />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  square: { width: SIZE, height: SIZE, borderRadius: 6, overflow: "hidden" },
});
