import * as Clipboard from "expo-clipboard";

/** False when the device refuses. Android shows what was copied, unless it is a secret. */
export type CopyText = (text: string, kind?: "secret") => Promise<boolean>;

export const copyText: CopyText = (text, kind) =>
  Clipboard.setStringAsync(text, { android: { isSensitive: kind === "secret" } }).catch(
    () => false,
  );
