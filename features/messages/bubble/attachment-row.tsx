/*
 * Decides how an image or file block looks and what a press on it does. `AttachmentRow` first
 * settles a name and a type for the file, then hands it to an inline picture, an audio player or
 * `FileLine`. The line is also where an image ends that can't be drawn inline. Without an artifact
 * id there is nothing to fetch, so such a block becomes a line that can't be pressed.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from "react-native";
import { isAttachmentAudioMimeType } from "#contract/messages/attachments.ts";
import type { MessageBlockOf } from "#contract/messages/blocks.ts";
import { useI18n } from "#i18n/t.ts";
import { textPressLook } from "#platform/look/page-look.ts";
import { bareMimeType } from "#shared/composer/attachments.ts";
import { showHiddenCharacters } from "#shared/text/hidden-characters.ts";
import { formatFileSize } from "#shared/thread/file-size.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import { AudioAttachment } from "../artifacts/audio-attachment.tsx";
import { isInlineImageMimeType } from "../artifacts/image-fit.ts";
import { InlineImageAttachment } from "../artifacts/inline-image-attachment.tsx";
import { useShareArtifact } from "../artifacts/use-share-artifact.ts";
import type { ArtifactTarget, MessageBubbleProps } from "../types.ts";

export interface AttachmentRowProps extends Pick<
  MessageBubbleProps,
  "actionProps" | "onPreviewImage" | "onPreviewMarkdown"
> {
  block: MessageBlockOf<"image" | "file">;
  threadTarget: ThreadTarget;
  color: string;
  sizeColor: string;
}

/** A picture is shown, a sound plays, and any other file is a line that opens it. */
export function AttachmentRow(props: AttachmentRowProps) {
  const { block, threadTarget, color, actionProps, onPreviewImage } = props;
  const { t } = useI18n();
  const isImage = block.kind === "image";
  const name = showHiddenCharacters(block.name ?? "");
  const mimeType = bareMimeType(block.mimeType ?? "");
  // An empty string needs the fallback as much as a missing value, hence `||` and not `??`. An
  // image with neither name nor type becomes "Image" of type "image/png", a file becomes "File" of
  // type "text/plain".
  const file = {
    artifactId: block.artifactId,
    name: name || (isImage ? t("Image") : t("File")),
    mimeType: mimeType || (isImage ? "image/png" : "text/plain"),
  };
  const inline = { ...file, threadTarget, labelColor: color, pressableProps: actionProps };
  // This tests the type that the block states, not the "image/png" put in for a missing one, so
  // the fallback alone can't make an image count as inline.
  if (file.artifactId && isImage && isInlineImageMimeType(mimeType)) {
    return <InlineImageAttachment {...inline} onOpen={() => onPreviewImage(file)} />;
  }
  if (file.artifactId && !isImage && isAttachmentAudioMimeType(file.mimeType)) {
    return <AudioAttachment {...inline} />;
  }
  return <FileLine {...props} file={file} />;
}

function FileLine({ block, file, color, ...props }: AttachmentRowProps & { file: ArtifactTarget }) {
  const { t } = useI18n();
  const isImage = block.kind === "image";
  // An empty size leaves out the second text, as for an image.
  const size = isImage ? "" : formatFileSize(block.size);
  const failure = isImage ? t("Could not open image") : t("Could not open file");
  const { share, isSharing } = useShareArtifact(props.threadTarget, file, failure);
  // A file without a name is "File" in its row but "Markdown file" at the head of the preview.
  const preview = () =>
    props.onPreviewMarkdown({ ...file, name: block.name || t("Markdown file") });
  // Only a file block of exactly "text/markdown" opens in the preview. One without a type has
  // become "text/plain" by now, so a press shares it.
  const open = !isImage && file.mimeType === "text/markdown" ? preview : share;
  return (
    <Pressable
      {...props.actionProps}
      {...textPressLook}
      role={file.artifactId ? "button" : undefined}
      hitSlop={4}
      onPress={file.artifactId ? open : undefined}
      style={styles.line}
    >
      <View style={styles.texts}>
        <Text style={[styles.name, { color }]}>{`${isImage ? "🖼" : "📎"} ${file.name}`}</Text>
        {size ? <Text style={[styles.size, { color: props.sizeColor }]}>{size}</Text> : null}
      </View>
      {isSharing ? <ActivityIndicator aria-hidden color={color} style={styles.spinner} /> : null}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: "row" },
  texts: { flexShrink: 1 },
  name: { fontSize: 15, lineHeight: 20 },
  size: { marginTop: 4, fontSize: 13, lineHeight: 17 },
  /** It takes no room, so the bubble keeps its size during a download. */
  spinner: { position: "absolute", end: 0, bottom: 0 },
});
