import { blobFile } from "./blob-file.ts";
import type { DropReceiver } from "./file-drop.ts";

export type * from "./file-drop.ts";

let isEnabled = false;

/** A dragged text or link is left to the browser. A file it would open in place of the app. */
function takeFiles(event: DragEvent): DataTransfer | undefined {
  const { dataTransfer } = event;
  if (!dataTransfer?.types.includes("Files")) return undefined;
  event.preventDefault();
  return dataTransfer;
}

function onDragOver(event: DragEvent) {
  const transfer = takeFiles(event);
  if (transfer) transfer.dropEffect = isEnabled ? "copy" : "none";
}

/** It copies nothing, so it leaves the limits to the reader of the files. */
const receiver: DropReceiver = {
  setDropTarget: ({ enabled }) => void (isEnabled = enabled),
  release: async (uri) => URL.revokeObjectURL(uri),
  listen(onStart, onDrop) {
    function drop(event: DragEvent) {
      const transfer = takeFiles(event);
      if (!transfer) return;
      onStart();
      onDrop({
        files: Array.from(transfer.files, (file) => blobFile(file, file.name)),
        skipped: [],
      });
    }
    window.addEventListener("dragover", onDragOver);
    window.addEventListener("drop", drop);
    return () => {
      window.removeEventListener("dragover", onDragOver);
      window.removeEventListener("drop", drop);
    };
  },
};

export const dropReceiver = (): DropReceiver => receiver;
