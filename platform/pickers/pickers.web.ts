import { imageSize } from "#platform/media/image-size.ts";
import { blobFile } from "./blob-file.web.ts";
import type { ChosenFile, ChosenPhoto, Pickers } from "./pickers.ts";

export type * from "./pickers.ts";

function choose(attributes: Record<string, string>): Promise<ChosenFile[]> {
  const input = document.createElement("input");
  input.type = "file";
  input.hidden = true;
  for (const [name, value] of Object.entries(attributes)) input.setAttribute(name, value);
  // Safari tells nothing of an input that isn't in the page.
  document.body.append(input);
  return new Promise((resolve) => {
    function finish() {
      resolve(Array.from(input.files ?? [], (file) => blobFile(file, file.name)));
      input.remove();
    }
    input.addEventListener("change", finish);
    input.addEventListener("cancel", finish);
    input.click();
  });
}

const asPhoto = (file: ChosenFile): ChosenPhoto => ({ ...file, pixels: () => imageSize(file.uri) });

export const pickers: Pickers = {
  photos: async () => (await choose({ accept: "image/*", multiple: "" })).map(asPhoto),
  // A computer's browser passes over `capture` and offers its files.
  camera: async () => (await choose({ accept: "image/*", capture: "environment" })).map(asPhoto),
  interrupted: async () => [],
  documents: () => choose({ multiple: "" }),
};
