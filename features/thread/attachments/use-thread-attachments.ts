import {
  useCallback,
  useEffect,
  useEffectEvent,
  useMemo,
  useState,
  useSyncExternalStore,
} from "react";
import type { Me } from "#contract/account/me.ts";
import { ATTACHMENT_MAX_COUNT, attachmentMaxBytes } from "#contract/messages/attachments.ts";
import { useI18n } from "#i18n/t.ts";
import { announce } from "#platform/input/announce.ts";
import { attachmentsForThread } from "#shared/composer/attachments.ts";
import type { ThreadTarget } from "#shared/thread/thread-target.ts";
import {
  interruptedPick,
  pickDocuments,
  pickFromLibrary,
  readDroppedFiles,
  takePhoto,
} from "./attachment-sources.ts";
import type { AttachmentSource } from "./attachment-sources.ts";
import { createPendingAttachments } from "./pending-attachments.ts";
import { useFileDrop } from "./use-file-drop.ts";

interface ThreadAttachmentsOptions extends ThreadTarget {
  readOnly: boolean;
  uploadConfig: Pick<Me, "maxUploadSizeBytes"> | undefined;
}

const sources = new Map([
  ["library", pickFromLibrary],
  ["camera", takePhoto],
  ["file", pickDocuments],
]);

/** The files that go with the next message. The result stays the same while a reply grows. */
export function useThreadAttachments(options: ThreadAttachmentsOptions) {
  const { t } = useI18n();
  const threadKey = options.groupId ?? options.botId;
  const maxBytes = attachmentMaxBytes(options.uploadConfig);
  const [pending] = useState(createPendingAttachments);
  const { files, notice } = useSyncExternalStore(pending.subscribe, pending.read);

  const add = useCallback(
    async (source: AttachmentSource, key: string) => {
      const names = await pending.add(source, key, maxBytes);
      if (names.length > 0) announce(t("Attached: {names}", { names: names.join(", ") }));
    },
    [pending, maxBytes, t],
  );

  useFileDrop(
    threadKey,
    (drop) => add((...limits) => readDroppedFiles(drop, ...limits), threadKey ?? ""),
    {
      enabled: !options.readOnly,
      maxBytes,
      maxFiles: ATTACHMENT_MAX_COUNT,
    },
  );

  const resumePick = useEffectEvent(async (key: string) => {
    const source = await interruptedPick(key);
    if (source) await add(source, key);
  });
  useEffect(() => {
    if (threadKey && !options.readOnly) void resumePick(threadKey);
  }, [threadKey, options.readOnly]);

  return useMemo(
    () => ({
      pendingAttachments: files,
      setPendingAttachments: pending.setFiles,
      activePendingAttachments: attachmentsForThread(files, threadKey),
      removeAttachment: (id: string) =>
        pending.setFiles((held) => held.filter((file) => file.id !== id)),
      attachmentNotice: notice,
      setAttachmentNotice: pending.setNotice,
      attachActions: [
        { id: "library", title: t("Photo library"), image: "photo.on.rectangle" },
        { id: "camera", title: t("Camera"), image: "camera" },
        { id: "file", title: t("File"), image: "doc" },
      ],
      attachFrom(actionId: string) {
        const source = sources.get(actionId);
        if (source && threadKey) void add(source, threadKey);
      },
    }),
    [files, notice, pending, threadKey, add, t],
  );
}

export type ThreadAttachments = ReturnType<typeof useThreadAttachments>;
