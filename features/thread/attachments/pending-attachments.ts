import { ATTACHMENT_MAX_COUNT } from "#contract/messages/attachments.ts";
import { attachmentsForThread } from "#shared/composer/attachments.ts";
import { createStore } from "#shared/state/store.ts";
import type { PendingAttachment } from "../composer/types.ts";
import { COUNT_REASON, describeSkipped, skippedNotice } from "./attachment-limits.ts";
import type { AttachmentSource, ChosenAttachment, ThreadPick } from "./attachment-sources.ts";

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
      const countHeld = () => attachmentsForThread(store.read().files, threadKey).length;
      const onChosen: ThreadPick["onChosen"] = (chosen) => {
        const { files, notice } = store.read();
        shown = chosen.slice(0, roomIn(files, threadKey)).map(asUnread(threadKey));
        if (shown.length > 0) store.set({ files: [...files, ...shown], notice });
      };
      const { notice: noticeBefore } = store.read();
      const pick = { threadKey, countHeld, onChosen };
      const picked = await source(countHeld(), maxBytes, pick).catch(() => undefined);
      const readings = await Promise.all(shown.map(async ({ reading }) => reading));

      const taken = (picked?.attachments ?? []).map((file) => ({ ...file, threadKey }));
      const { files, notice } = store.read();
      // One that was sent or removed meanwhile doesn't come back.
      const held = files.flatMap((file) =>
        shown.includes(file) ? (taken.find(({ id }) => id === file.id) ?? []) : file,
      );
      const others = taken.filter((file) => shown.every(({ id }) => id !== file.id));
      // Another pick may have finished meanwhile, and what was chosen for a message joins no other.
      const room = shown.some((file) => files.includes(file)) ? roomIn(held, threadKey) : 0;
      const late = others.slice(room).map(({ name }) => ({ name, reason: COUNT_REASON }));
      const next = [...held, ...others.slice(0, room)];
      // When the picker failed, the composer is as it was. What another pick has told meanwhile stays.
      const isOld = picked !== undefined && notice === noticeBefore;
      // What a message lacks that has left is told there.
      const toldElsewhere = readings.filter((_, index) => !files.includes(shown[index]!));
      const skipped = [...(picked?.skipped ?? []), ...late].filter(
        (file) => !toldElsewhere.includes(describeSkipped(file)),
      );
      store.set({ files: next, notice: skippedNotice(skipped) ?? (isOld ? null : notice) });
      return taken.filter((file) => next.includes(file)).map(({ name }) => name);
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

const asUnread =
  (threadKey: string) =>
  ({ id, name, reading }: ChosenAttachment): PendingAttachment => ({
    id,
    name,
    threadKey,
    mimeType: "",
    contentBase64: "",
    reading: reading.then((file) => ("reason" in file ? describeSkipped(file) : file)),
  });
