import { requireOptionalNativeModule } from "expo";
import { type ChosenFile, fileAtUri } from "./chosen-file.ts";

export interface DropLimits {
  enabled: boolean;
  maxBytes: number;
  maxFiles: number;
}

export interface FileDrop {
  files: ChosenFile[];
  /** The names of the files beyond `maxFiles`. */
  skipped: string[];
}

/** Hears the files that are dropped on the app. */
export interface DropReceiver {
  setDropTarget(limits: DropLimits): void;
  /** Each drop starts, and later brings its files. Returns what unsubscribes. */
  listen(onStart: () => void, onDrop: (drop: FileDrop) => void): () => void;
  /** The app is done with a dropped file. */
  release(uri: string): Promise<void>;
}

interface NativeDrop {
  files: { uri?: string; name: string; mimeType?: string; size?: number }[];
  skipped: string[];
}

interface NativeReceiver {
  setDropTarget(enabled: boolean, maxBytes: number, maxFiles: number): void;
  release(uri: string): Promise<void>;
  addListener(name: "onDropStarted", listener: () => void): { remove(): void };
  addListener(name: "onFilesDropped", listener: (drop: NativeDrop) => void): { remove(): void };
}

/** The receiver gives a file over the limit no address. It is kept, so that the notice names it. */
const toChosen = ({ uri, name, mimeType, size }: NativeDrop["files"][number]): ChosenFile => ({
  ...(uri ? fileAtUri(uri, size) : { uri: "", size, readBase64: async () => "" }),
  name,
  mimeType,
});

const deaf: DropReceiver = {
  setDropTarget() {},
  listen: () => () => {},
  release: async () => {},
};

/** In a build without the app's own native receiver no drop ever arrives. */
export function dropReceiver(): DropReceiver {
  const native = requireOptionalNativeModule<NativeReceiver>("VelmorixFileDrop");
  if (!native) return deaf;
  return {
    setDropTarget: ({ enabled, maxBytes, maxFiles }) =>
      native.setDropTarget(enabled, maxBytes, maxFiles),
    release: async (uri) => native.release(uri),
    listen(onStart, onDrop) {
      const started = native.addListener("onDropStarted", onStart);
      const dropped = native.addListener("onFilesDropped", ({ files, skipped }) =>
        onDrop({ files: files.map(toChosen), skipped }),
      );
      return () => {
        started.remove();
        dropped.remove();
      };
    },
  };
}
