import { ATTACHMENT_MAX_COUNT } from "#contract/messages/attachments.ts";
import { attachmentsForThread } from "#shared/composer/attachments.ts";
import { createStore } from "#shared/state/store.ts";
import type { PendingAttachment } from "../composer/types.ts";
import { COUNT_REASON, skippedNotice } from "./attachment-limits.ts";
import type { AttachmentSource, ThreadPick } from "./attachment-sources.ts";

type Files = readonly PendingAttachment[];

/** The files that wait in a composer, and the notice of those that were left out. */
export function createPendingAttachments() {
  const store = createStore<{ files: Files; notice: string | null }>({ files: [], notice: null });
  const roomIn = (files: Files, threadKey: string) =>
    Math.max(0, ATTACHMENT_MAX_COUNT - attachmentsForThread(files, threadKey).length);

  return {
    read: store.read,
    subscribe: store.subscribe,

    /** Answers with the names of the files that it took. They are shown from the choice on. */
    async add(source: AttachmentSource, threadKey: string, maxBytes: number) {
      let shown: Files = [];
      const onChosen: ThreadPick["onChosen"] = (chosen) => {
        const { files, notice } = store.read();
        shown = chosen
          .slice(0, roomIn(files, threadKey))
          .map(({ id, name }) => ({ ...unread, id, name, threadKey }));
        if (shown.length > 0) store.set({ files: [...files, ...shown], notice });
      };
      const { files: filesBefore, notice: noticeBefore } = store.read();
      const count = attachmentsForThread(filesBefore, threadKey).length;
      const picked = await source(count, maxBytes, { threadKey, onChosen }).catch(() => undefined);

      const taken = (picked?.attachments ?? []).map((file) => ({ ...file, threadKey }));
      const { files, notice } = store.read();
      // One that was removed meanwhile doesn't come back.
      const held = files.flatMap((file) =>
        shown.includes(file) ? (taken.find(({ id }) => id === file.id) ?? []) : file,
      );
      const others = taken.filter((file) => shown.every(({ id }) => id !== file.id));
      const room = roomIn(held, threadKey); // another pick may have finished meanwhile
      const late = others.slice(room).map(({ name }) => ({ name, reason: COUNT_REASON }));
      const next = [...held, ...others.slice(0, room)];
      // When the picker failed, the composer is as it was. What another pick has told meanwhile stays.
      const isOld = picked !== undefined && notice === noticeBefore;
      const skipped = skippedNotice([...(picked?.skipped ?? []), ...late]);
      store.set({ files: next, notice: skipped ?? (isOld ? null : notice) });
      return taken.filter((file) => next.includes(file)).map(({ name }) => name);
    },

    /** Resolves with these files once all are read. Those that can't go with the message are left out. */
    async whenRead(files: Files): Promise<Files> {
      const now = () =>
        files.flatMap((file) =>
          file.isBusy ? (store.read().files.find(({ id }) => id === file.id) ?? []) : file,
        );
      const isRead = () => now().every(({ isBusy }) => !isBusy);
      if (!isRead()) {
        await new Promise<void>((resolve) => {
          const stop = store.subscribe(() => {
            if (!isRead()) return;
            stop();
            resolve();
          });
        });
      }
      return now();
    },

    setFiles(change: Files | ((files: Files) => Files)) {
      const { files, notice } = store.read();
      const next = typeof change === "function" ? change(files) : change;
      // Opening a chat and sending a text come here too, and should render nothing again.
      if (next.length + files.length > 0) store.set({ files: next, notice });
    },

    setNotice(notice: string | null) {
      if (notice !== store.read().notice) store.set({ ...store.read(), notice });
    },
  };
}

const unread = { mimeType: "", contentBase64: "", isBusy: true };
