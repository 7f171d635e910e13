/*
 * Keeps a file system in one flat map, from an absolute path to either the word "folder" or a
 * Buffer with the content. The classes that the app gets turn their URI into such a path for each
 * call, so two objects with the same URI see the same file. The functions returned to a test work
 * on the same map.
 */
import { posix } from "node:path";
import { fake } from "../device.ts";

const pathOf = (uri: string) => decodeURIComponent(uri.replace("file://", "")).replace(/\/$/, "");
/**
 * Each part is encoded by itself, or the slashes would be escaped too.
 */
const uriOf = (path: string) => `file://${path.split("/").map(encodeURIComponent).join("/")}`;

type Content = string | ArrayBuffer | Uint8Array;
type WriteOptions = { encoding?: "utf8" | "base64"; append?: boolean };

/** The app's folders, as FileSystemModule.kt shows them. */
export const files = fake((device) => {
  const disk = device.setup.storage.files;
  let isFull = false;
  let storage = Promise.resolve();
  // The added slash keeps `/cache/ab` from counting as inside `/cache/a`. The list is a copy, so
  // its entries can be deleted on the way through.
  const below = (path: string) => [...disk.keys()].filter((each) => each.startsWith(`${path}/`));
  const failure = (message: string) => device.own(new Error(message));
  const later = (call: () => unknown) => device.own(device.soon().then(call));

  function makeFolder(path: string) {
    // Sets the folder and its parents: for `/cache/a/b` also `/cache/a` and `/cache`. The path
    // must be absolute, as the loop ends only at the root.
    for (let at = path; at !== "/"; at = posix.dirname(at)) disk.set(at, "folder");
  }

  function read(uri: string) {
    const content = disk.get(pathOf(uri));
    if (!Buffer.isBuffer(content)) throw failure(`ENOENT: ${uri}`);
    return content;
  }

  class Entry extends device.SharedObject {
    uri: string;
    constructor(uri: string) {
      super();
      this.uri = uri;
    }
    validatePath() {}
    delete() {
      const path = pathOf(this.uri);
      if (!disk.has(path)) throw failure(`uri '${this.uri}' does not exist`);
      for (const each of [path, ...below(path)]) disk.delete(each);
    }
  }

  class FileSystemFile extends Entry {
    get exists() {
      return Buffer.isBuffer(disk.get(pathOf(this.uri)));
    }
    get size() {
      return this.exists ? read(this.uri).length : 0;
    }
    get lastModified() {
      return this.exists ? Date.now() : null;
    }
    textSync() {
      return read(this.uri).toString();
    }
    base64Sync() {
      return read(this.uri).toString("base64");
    }
    bytesSync() {
      return device.own(read(this.uri));
    }
    text() {
      return later(() => this.textSync());
    }
    base64() {
      // Of the reads, this one alone waits for `storage`, which `holdReading` replaces with an
      // open promise. It is looked up after the first delay, so a hold that is set right after the
      // call can still catch it.
      return later(() => storage.then(() => this.base64Sync()));
    }
    bytes() {
      return later(() => this.bytesSync());
    }
    create() {
      this.writeSync("");
    }
    writeSync(content: Content, { encoding, append }: WriteOptions = {}) {
      const path = pathOf(this.uri);
      // Writing makes no folders, so the parent must be there already.
      if (disk.get(posix.dirname(path)) !== "folder") throw failure(`ENOENT: ${this.uri}`);
      if (isFull) throw failure("ENOSPC: No space left on device");
      const bytes =
        typeof content === "string" ? Buffer.from(content, encoding) : new Uint8Array(content);
      // `concat` copies the bytes, so later changes to the caller's array don't reach the disk,
      // and it makes the Buffer that `exists` and `read` look for.
      disk.set(path, Buffer.concat(append && this.exists ? [read(this.uri), bytes] : [bytes]));
    }
    copySync(to: FileSystemFile, { overwrite = false } = {}) {
      if (to.exists && !overwrite) throw failure("Destination already exists");
      to.writeSync(read(this.uri));
    }
    moveSync(to: FileSystemFile, options?: { overwrite?: boolean }) {
      this.copySync(to, options);
      // The copy comes first, so a write that fails leaves the source alone. The URI changes last,
      // because `delete` still needs the old one.
      this.delete();
      this.uri = to.uri;
    }
  }

  class FileSystemDirectory extends Entry {
    get exists() {
      return disk.get(pathOf(this.uri)) === "folder";
    }
    create() {
      makeFolder(pathOf(this.uri));
    }
    listAsRecords() {
      const path = pathOf(this.uri);
      // `below` finds entries at any depth, and the filter leaves the direct children.
      return below(path)
        .filter((each) => posix.dirname(each) === path)
        .map((each) => ({ isDirectory: disk.get(each) === "folder", uri: uriOf(each) }));
    }
  }

  makeFolder("/cache");
  makeFolder("/files");
  device.expoModule("FileSystem", {
    FileSystemFile,
    FileSystemDirectory,
    cacheDirectory: "file:///cache/",
    documentDirectory: "file:///files/",
  });

  return {
    read,
    /** Whether the phone has no room for another byte. */
    setFull: (full: boolean) => void (isFull = full),
    /** Files are read once the returned function is called, as from a slow card. */
    holdReading() {
      const { promise, resolve } = Promise.withResolvers<void>();
      storage = promise;
      return resolve;
    },
    /** Removes the files that hold this text, as when the card is taken out. */
    lose(text: string) {
      for (const [path, content] of disk) {
        if (content !== "folder" && content.includes(text)) disk.delete(path);
      }
    },
    /** Puts a file at a path such as "/cache/photo.jpg", as a picker does, and returns its URI. */
    put(path: string, content: string | Uint8Array) {
      makeFolder(posix.dirname(path));
      disk.set(path, Buffer.from(content));
      return uriOf(path);
    },
    /** Whether any file holds this text. */
    hold: (text: string) =>
      [...disk.values()].some((content) => content !== "folder" && content.includes(text)),
  };
});
