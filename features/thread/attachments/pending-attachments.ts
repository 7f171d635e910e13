import { ATTACHMENT_MAX_COUNT } from "#contract/messages/attachments.ts";
import { attachmentsForThread } from "#shared/composer/attachments.ts";
import { createStore } from "#shared/state/store.ts";
import type { PendingAttachment } from "../composer/types.ts";
import { type SkippedFile, skippedNotice } from "./attachment-limits.ts";
import type { AttachmentSource } from "./attachment-sources.ts";

type Files = readonly PendingAttachment[];

/** The files that wait in a composer, and the notice of those that were left out. */
export function createPendingAttachments() {
  const store = createStore<{ files: Files; notice: string | null }>({ files: [], notice: null });
  const countOf = (threadKey: string) => attachmentsForThread(store.read().files, threadKey).length;

  return {
    read: store.read,
    subscribe: store.subscribe,

    /** Answers with the names of the files that it took. */
    async add(source: AttachmentSource, threadKey: string, maxBytes: number) {
      const limits = { count: countOf(threadKey), maxBytes };
      const picked = await source(limits, threadKey).catch(() => undefined);
      if (!picked) return []; // the picker failed, and the composer stays as it was
      // Another pick may have finished meanwhile.
      const room = Math.max(0, ATTACHMENT_MAX_COUNT - countOf(threadKey));
      const added = picked.attachments.slice(0, room).map((file) => ({ ...file, threadKey }));
      const late = picked.attachments
        .slice(room)
        .map(({ name }): SkippedFile => ({ name, reason: "count" }));
      store.set({
        files: [...store.read().files, ...added],
        notice: skippedNotice([...picked.skipped, ...late], maxBytes),
      });
      return added.map(({ name }) => name);
    },

    setFiles(change: (files: Files) => Files) {
      const { files, notice } = store.read();
      const next = change(files);
      // Opening a chat and sending a text come here too, and should render nothing again.
      if (next.length + files.length > 0) store.set({ files: next, notice });
    },

    setNotice(notice: string | null) {
      if (notice !== store.read().notice) store.set({ ...store.read(), notice });
    },
  };
}
