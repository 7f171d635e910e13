import * as Clipboard from "expo-clipboard";

/** False when the device refuses. */
export type CopyText = (text: string) => Promise<boolean>;

export const copyText: CopyText = (text) => Clipboard.setStringAsync(text).catch(() => false);
