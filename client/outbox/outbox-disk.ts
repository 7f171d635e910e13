import { type FilePath, type Files, files as deviceFiles } from "#platform/device/files.ts";
import { leaveOut, lostFiles } from "./left-out-files.ts";
import { OUTBOX_FOLDER as folder } from "./outbox.ts";
import { isStoredSend, type StoredFile, type StoredSend } from "./stored-send.ts";
import {
  ATTACHMENT_UNAVAILABLE,
  FilesLost,
  holdsFiles,
  OUTBOX_MAX_ENTRIES,
  OUTBOX_STORAGE_UNAVAILABLE,
  type OutboxDisk,
  type UnsentAttachment,
  type UnsentSend,
} from "./unsent-send.ts";

/** For all files of the outbox together. */
export const OUTBOX_MAX_BYTES = 52_428_800;

const listFile: FilePath = `${folder}/sends-v4.json`;
/** Written before the list itself, so that one of the two is whole whenever the app is ended. */
const newListFile: FilePath = `${folder}/sends-v4.new.json`;

const folderOf = ({ clientNonce }: { clientNonce: string }): FilePath =>
  `${folder}/${encodeURIComponent(clientNonce)}`;

const fileOf = (entry: { clientNonce: string }, place: number): FilePath =>
  `${folderOf(entry)}/${place}`;

const byteLength = (text: string) => new TextEncoder().encode(text).length;

const toStoredFile = ({ id, name, mimeType, place }: StoredFile): StoredFile => ({
  id,
  name,
  mimeType,
  place,
});

/** As the next launch finds it. What is on its way may still fail, and has to be sent again then. */
function toStoredSend(entry: UnsentSend): StoredSend {
  const kept = holdsFiles(entry) ? leaveOut(entry, lostFiles(entry.payload.attachments)) : entry;
  const { acceptedSeq: _, payload, artifactIds, state, ...rest } = kept;
  const attachments = payload.attachments.map(toStoredFile);
  return {
    ...rest,
    payload: { ...payload, attachments },
    artifactIds: [...artifactIds],
    state: state === "pending" ? "queued" : state,
  };
}

export function createOutboxDisk(files: Files): OutboxDisk {
  let isListWritten = true;

  const usedBytes = () =>
    files
      .list(folder)
      .filter(({ path }) => path !== newListFile)
      .reduce((sum, { size }) => sum + size, 0);

  const withPreview = (file: StoredFile, path: FilePath): UnsentAttachment => ({
    ...toStoredFile(file),
    contentBase64: "",
    ...(file.mimeType.startsWith("image/") &&
      files.exists(path) && { previewUri: files.address(path) }),
  });

  function storeAttachments(entry: UnsentSend): UnsentSend {
    const attachments = entry.payload.attachments.map((attachment, index) => {
      const path = fileOf(entry, attachment.place ?? index);
      files.writeBase64(path, attachment.contentBase64);
      return withPreview(attachment, path);
    });
    return { ...entry, payload: { ...entry.payload, attachments } };
  }

  function readList(path: FilePath): unknown[] | undefined {
    try {
      const list: unknown = JSON.parse(files.readText(path));
      return Array.isArray(list) ? list : undefined;
    } catch {
      return undefined; // missing, or cut off when the app was ended
    }
  }

  const readWaiting = () => readList(newListFile) ?? readList(listFile);

  function toEntry(stored: StoredSend, session: number): UnsentSend {
    const attachments = stored.payload.attachments.map((attachment, index) =>
      withPreview(attachment, fileOf(stored, attachment.place ?? index)),
    );
    return {
      ...stored,
      session,
      artifactIds: new Map(stored.artifactIds),
      payload: { ...stored.payload, attachments },
    };
  }

  /** What messages left that were delivered, belong to someone else or never reached the list. */
  function sweep(kept: readonly UnsentSend[]) {
    const known = new Set([listFile, newListFile, ...kept.map(folderOf)]);
    const found = files.list(folder).map(({ path }): FilePath => {
      const [name] = path.slice(folder.length + 1).split("/");
      return `${folder}/${name}`;
    });
    for (const path of new Set(found)) if (!known.has(path)) removeQuietly(path);
  }

  const disk: OutboxDisk = {
    admit(entry) {
      if (files.exists(folderOf(entry))) return false;
      const content = entry.payload.attachments.reduce(
        (sum, { contentBase64 }) => sum + Math.floor((contentBase64.length * 3) / 4),
        0,
      );
      const bytes = content + byteLength(JSON.stringify(toStoredSend(entry))) + 2;
      if (usedBytes() + bytes > OUTBOX_MAX_BYTES) return false;
      try {
        return storeAttachments(entry);
      } catch (cause) {
        disk.forget(entry);
        throw new Error(OUTBOX_STORAGE_UNAVAILABLE, { cause });
      }
    },
    save(entries) {
      const text = JSON.stringify(entries.slice(0, OUTBOX_MAX_ENTRIES).map(toStoredSend));
      isListWritten = false;
      try {
        const oldSize = files.exists(listFile) ? files.size(listFile) : 0;
        if (usedBytes() - oldSize + byteLength(text) > OUTBOX_MAX_BYTES) return;
        files.writeText(newListFile, text);
        files.writeText(listFile, text);
        isListWritten = true;
      } catch {
        // The messages still wait in memory, and the next change tries again.
      }
    },
    async settle(entry) {
      if (!isListWritten) throw new Error(OUTBOX_STORAGE_UNAVAILABLE);
      try {
        // Another message may have files for which there is no room.
        const paths = [newListFile, listFile, ...(entry ? [folderOf(entry)] : [])];
        await Promise.all(paths.map(files.flush));
      } catch (cause) {
        throw new Error(OUTBOX_STORAGE_UNAVAILABLE, { cause });
      }
    },
    async prepareLoad() {
      try {
        await files.ready();
      } catch (cause) {
        throw new Error(OUTBOX_STORAGE_UNAVAILABLE, { cause });
      }
    },
    load(session, scope) {
      const list = readWaiting();
      if (!list || usedBytes() > OUTBOX_MAX_BYTES) {
        disk.clear();
        return [];
      }
      const isOwn = ({ apiBase, userId, cacheSession }: StoredSend) =>
        apiBase === scope.apiBase && userId === scope.userId && cacheSession === scope.cacheSession;
      const entries = list
        .slice(0, OUTBOX_MAX_ENTRIES)
        .filter(isStoredSend)
        .filter(isOwn)
        .map((stored) => toEntry(stored, session));
      sweep(entries);
      return entries;
    },
    async hydrate(entry) {
      const attachments: UnsentAttachment[] = [];
      const lost: UnsentAttachment[] = [];
      // One after the other: a phone may not have the memory to read them all at once.
      for (const [index, attachment] of entry.payload.attachments.entries()) {
        if (entry.artifactIds.has(attachment.id)) {
          attachments.push(attachment);
          continue;
        }
        const path = fileOf(entry, attachment.place ?? index);
        try {
          const contentBase64 = await files.readBase64(path);
          attachments.push({ ...attachment, contentBase64 });
        } catch {
          // The message stays whole, and fails until the file can be read again.
          if (files.exists(path)) throw new Error(ATTACHMENT_UNAVAILABLE);
          lost.push(attachment);
        }
      }
      if (lost.length > 0) throw new FilesLost(lost);
      return attachments;
    },
    forget: (entry) => removeQuietly(folderOf(entry)),
    clear: () => removeQuietly(folder),
  };

  /** What stays is swept up when the list is read again. */
  function removeQuietly(path: FilePath) {
    try {
      files.remove(path);
    } catch {}
  }

  return disk;
}

export const outboxDisk = createOutboxDisk(deviceFiles);
