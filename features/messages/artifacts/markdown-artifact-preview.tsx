/*
 * Shows one markdown file in a full-screen modal, under a bar that shares or closes it. The text
 * comes through `useLoad`, and its result picks the body: the document once there is data, a
 * framed failure with a retry when there is an error, and a spinner until either arrives. Data is
 * tested first, so a text that is there is shown even with an error beside it. Sharing takes its
 * own path through `useShareArtifact` and doesn't wait for the text.
 */
import { Modal, StyleSheet, View } from "react-native";
import { SafeAreaView } from "react-native-safe-area-context";
import { useI18n } from "#i18n/t.ts";
import { useFocusReturn } from "#platform/input/use-focus-return.ts";
import { LoadFailure } from "#ui/controls/load-failure.tsx";
import { READABLE_COLUMN_WIDTH } from "#ui/frame/side-insets.ts";
import { useCloseOnLeave } from "#ui/hooks/leaving.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { useMobileTokens, useResolvedAppearance } from "#ui/theme/appearance.ts";
import { MarkdownDocument } from "../markdown/markdown-document.tsx";
import type { ArtifactViewerProps } from "../types.ts";
import { readMobileArtifactText, requestKey } from "./artifact-cache.ts";
import { CenteredSpinner } from "./centered-notice.tsx";
import { FileBar } from "./file-bar.tsx";
import { useShareArtifact } from "./use-share-artifact.ts";

/** A message's markdown file, over the whole screen. */
export function MarkdownArtifactPreview({ threadTarget, target, onClose }: ArtifactViewerProps) {
  const { artifactId, name, mimeType } = target;
  const { t } = useI18n();
  const tokens = useMobileTokens();
  const colorScheme = useResolvedAppearance();
  const { share } = useShareArtifact(threadTarget, target, t("Could not share file"));
  // The key is built from the same three values that the loader reads with, so the two must change
  // together. The body tests the data against undefined and not for truth: an empty text counts as
  // loaded and ends the spinner.
  const text = useLoad(() => readMobileArtifactText(threadTarget, artifactId, mimeType), {
    key: requestKey(threadTarget, artifactId, mimeType),
    when: "once",
    fallback: t("Could not load this file."),
  });
  useFocusReturn();
  useCloseOnLeave(onClose);

  // Only the colours depend on the theme, so they are made on each render, while the frame's shape
  // stays in the static sheet.
  const failureLook = { borderColor: tokens.destructive, backgroundColor: tokens.card };
  return (
    <Modal
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={name}
      onRequestClose={onClose}
    >
      <SafeAreaView style={[styles.page, { backgroundColor: tokens.background }]}>
        <FileBar name={name} closeLabel={t("Close preview")} onShare={share} onClose={onClose} />
        {text.data !== undefined ? (
          <MarkdownDocument
            palette={tokens}
            colorScheme={colorScheme}
            contentStyle={styles.content}
          >
            {text.data}
          </MarkdownDocument>
        ) : text.error ? (
          <View style={styles.content}>
            <View style={[styles.failure, failureLook]}>
              <LoadFailure message={text.error} onRetry={text.retry} />
            </View>
          </View>
        ) : (
          <CenteredSpinner label={t("Loading preview…")} />
        )}
      </SafeAreaView>
    </Modal>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: {
    width: "100%",
    maxWidth: READABLE_COLUMN_WIDTH,
    alignSelf: "center",
    paddingHorizontal: 24,
    paddingVertical: 28,
  },
  failure: { padding: 14, borderWidth: 1, borderRadius: 14 },
});
