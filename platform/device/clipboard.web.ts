import type { CopyText } from "./clipboard.ts";

export type * from "./clipboard.ts";

/** Browsers offer their clipboard to secure pages alone; the old way still works on the others. */
export const copyText: CopyText = async (text) => {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyBySelection(text);
  }
};

function copyBySelection(text: string) {
  const field = document.createElement("textarea");
  field.value = text;
  field.style.position = "fixed";
  field.style.opacity = "0";
  // An open dialog takes the focus back from whatever stands outside of it, and the selection with it.
  (document.querySelector("dialog, [aria-modal]") ?? document.body).append(field);
  field.select();
  const copied = document.execCommand("copy");
  field.remove();
  return copied;
}
