import { router } from "expo-router";
import { useState } from "react";
import { noteSession } from "#client/session/note-session.ts";
import { isAttachmentImageMimeType } from "#contract/messages/attachments.ts";
import { useI18n } from "#i18n/t.ts";
import { type FilePath, files } from "#platform/device/files.ts";
import { bareMimeType } from "#shared/composer/attachments.ts";
import { useLeaveTo } from "#ui/frame/leave-screen.ts";
import { useAction } from "#ui/hooks/use-action.ts";
import { useLoad } from "#ui/hooks/use-load.ts";
import { readFileText, writeArtifactCacheFile } from "../artifacts/artifact-cache.ts";
import { shareLocalFile } from "../artifacts/share-artifact.ts";
import {
  confirmArtifactRemoval,
  getArtifactById,
  listArtifactVersions,
  removeArtifact,
} from "./artifact-library.ts";

export type Preview =
  | { kind: "html" | "markdown"; text: string }
  | { kind: "image"; uri: string }
  | { kind: "unsupported" };

async function previewOf(file: FilePath, mimeType: string): Promise<Preview> {
  if (mimeType === "text/html") return { kind: "html", text: await readFileText(file) };
  if (mimeType === "text/markdown") return { kind: "markdown", text: await readFileText(file) };
  if (isAttachmentImageMimeType(mimeType)) return { kind: "image", uri: files.address(file) };
  return { kind: "unsupported" };
}

async function loadVersion(id: string, signal: AbortSignal) {
  const isSameSession = noteSession();
  const { contentBase64, ...reply } = await getArtifactById(id, signal);
  if (!isSameSession()) throw new Error("Artifact session changed");
  const artifact = { ...reply, mimeType: bareMimeType(reply.mimeType) };
  const file = writeArtifactCacheFile(artifact.id, artifact.mimeType, contentBase64);
  return { artifact, file, preview: await previewOf(file, artifact.mimeType) };
}

/** One version of a file: the newest, until another is selected. */
export function useArtifactDetail(artifactId: string) {
  const { t } = useI18n();
  const action = useAction();
  const leave = useLeaveTo(() => router.replace("/artifacts"));
  const [chosenId, select] = useState<string>();
  // Without the list, the version that the screen was opened with is shown.
  const list = useLoad(() => listArtifactVersions(artifactId).catch(() => []), { when: "once" });
  const versions = list.data ?? [];
  const selectedId = chosenId ?? versions[0]?.id ?? artifactId;
  const { data, error, retry } = useLoad((signal) => loadVersion(selectedId, signal), {
    key: selectedId,
    enabled: list.data !== undefined,
    when: "once",
    fallback: t("Could not load this artifact."),
  });

  return {
    loaded: data,
    error,
    // The list is asked for again too, so that a deletion names all versions.
    retry() {
      if (versions.length === 0) list.retry();
      retry();
    },
    versions,
    selectedId,
    select,
    leave,
    share() {
      if (!data) return;
      const share = () => shareLocalFile(data.file, data.artifact.mimeType, data.artifact.name);
      void action.run(share, { alert: t("Could not share this artifact") });
    },
    remove() {
      if (!data) return;
      const remove = async (hasFocus: () => boolean) => {
        if (!(await confirmArtifactRemoval(data.artifact.name, versions.length))) return;
        await removeArtifact(artifactId);
        if (hasFocus()) leave();
      };
      void action.run(remove, { alert: t("Could not delete this artifact") });
    },
  };
}

export type ArtifactDetail = ReturnType<typeof useArtifactDetail>;
