import { useEffect, useRef, useState } from "react";
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from "react-native";
import { useCallOpen } from "#client/audio/open-call.ts";
import { useI18n } from "#i18n/t.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { GlassIconButton } from "#ui/controls/glass.tsx";
import { withAlpha } from "#ui/controls/press.ts";
import { useMobileTokens } from "#ui/theme/appearance.ts";
import { typeScale } from "#ui/theme/tokens.ts";
import type { ArtifactTarget, MessageActionProps } from "../types.ts";
import { audioArtifactUri } from "./artifact-cache.ts";
import {
  clipTime,
  createAttachmentAudioPlayer,
  INITIAL_ATTACHMENT_AUDIO_STATE,
} from "./audio-player.ts";
import { useShareArtifact } from "./use-share-artifact.ts";

export interface AudioAttachmentProps extends ArtifactTarget {
  threadTarget: ThreadTarget;
  labelColor: string;
  pressableProps: MessageActionProps;
}

function useClip({ botId, groupId }: ThreadTarget, { artifactId, mimeType }: ArtifactTarget) {
  const [state, setState] = useState(INITIAL_ATTACHMENT_AUDIO_STATE);
  const player = useRef<ReturnType<typeof createAttachmentAudioPlayer>>(undefined);
  useEffect(() => {
    const load = () => audioArtifactUri({ botId, groupId }, artifactId, mimeType);
    const own = createAttachmentAudioPlayer(load, setState);
    player.current = own;
    return () => {
      own.dispose();
      setState(INITIAL_ATTACHMENT_AUDIO_STATE);
    };
  }, [botId, groupId, artifactId, mimeType]);
  return { ...state, toggle: () => void player.current?.toggle() };
}

/** A sound that plays in its message. */
export function AudioAttachment(props: AudioAttachmentProps) {
  const { threadTarget, labelColor: color, name } = props;
  const { onLongPress, ...accessibility } = props.pressableProps;
  const { t } = useI18n();
  const { destructive, background } = useMobileTokens();
  const clip = useClip(threadTarget, props);
  const isOnCall = useCallOpen();
  const { share } = useShareArtifact(threadTarget, props, t("Could not share file"));
  const fill = { backgroundColor: withAlpha(color, 0.08) };
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onLongPress={onLongPress}
      style={[styles.box, fill]}
    >
      <Text {...accessibility} numberOfLines={1} style={[typeScale.secondary, { color }]}>
        {name}
      </Text>
      <View style={styles.controls}>
        {/* The button stays while the clip loads, so that it keeps the keyboard's focus. */}
        <View>
          <GlassIconButton
            accessibilityLabel={clip.playing ? t("Pause") : t("Play")}
            android={clip.playing ? "pause" : "play"}
            color={clip.loading ? "transparent" : color}
            fallbackStyle={fill}
            disabled={isOnCall}
            onPress={clip.toggle}
          />
          {clip.loading ? <ActivityIndicator color={color} style={styles.spinner} /> : null}
        </View>
        <Text style={[styles.time, { color }]}>
          {`${clipTime(clip.currentTime)} / ${clipTime(clip.duration)}`}
        </Text>
        <GlassIconButton
          accessibilityLabel={t("Share {name}", { name })}
          android="share-social-outline"
          color={color}
          onPress={share}
        />
      </View>
      {clip.error ? (
        // The plate keeps the red readable on a bubble of any colour.
        <Text
          role="alert"
          style={[styles.error, { color: destructive, backgroundColor: background }]}
        >
          {t("Could not play that clip.")}
        </Text>
      ) : null}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: { minWidth: 220, maxWidth: "100%", padding: 10, gap: 6, borderRadius: 12, cursor: "auto" },
  controls: { flexDirection: "row", alignItems: "center", gap: 10 },
  spinner: { ...StyleSheet.absoluteFill, pointerEvents: "none" },
  time: { ...typeScale.caption, flexGrow: 1, fontVariant: ["tabular-nums"] },
  error: { ...typeScale.caption, paddingHorizontal: 8, paddingVertical: 4, borderRadius: 8 },
});
