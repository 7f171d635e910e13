import { blobFile } from "./blob-file.web.ts";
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

function setFrames(pointerEvents: "none" | "") {
  for (const frame of document.querySelectorAll("iframe")) {
    frame.style.pointerEvents = pointerEvents;
  }
}

const giveBackFrames = () => setFrames("");

function onDrag(event: DragEvent) {
  const transfer = takeFiles(event);
  if (!transfer) return;
  transfer.dropEffect = isEnabled ? "copy" : "none";
  // The page in a frame would get the files, and the browser open them in a tab of their own.
  setFrames("none");
  window.addEventListener("pointermove", giveBackFrames, { once: true }); // none comes during a drag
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
    window.addEventListener("dragenter", onDrag);
    window.addEventListener("dragover", onDrag);
    window.addEventListener("drop", drop);
    return () => {
      window.removeEventListener("dragenter", onDrag);
      window.removeEventListener("dragover", onDrag);
      window.removeEventListener("drop", drop);
    };
  },
};

export const dropReceiver = (): DropReceiver => receiver;
