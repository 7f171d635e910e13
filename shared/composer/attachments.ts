import {
  isAllowedAttachmentMimeType,
  isAttachmentImageMimeType,
} from "#contract/messages/attachments.ts";

const ANY_FILE = "application/octet-stream";

const typesByEnding = new Map([
  [".mp3", "audio/mpeg"],
  [".wav", "audio/wav"],
  [".ogg", "audio/ogg"],
  [".m4a", "audio/mp4"],
  [".mp4", "video/mp4"],
  [".jpg", "image/jpeg"],
  [".jpeg", "image/jpeg"],
  [".png", "image/png"],
  [".webp", "image/webp"],
  [".gif", "image/gif"],
  [".pdf", "application/pdf"],
  [".txt", "text/plain"],
  [".md", "text/markdown"],
  [".markdown", "text/markdown"],
  [".csv", "text/csv"],
  [".html", "text/html"],
  [".htm", "text/html"],
  [".json", "application/json"],
  [".zip", "application/zip"],
]);

/** What browsers and phones call types that we know by another name. */
const aliases = new Map([
  ["application/x-zip-compressed", "application/zip"],
  ["application/x-zip", "application/zip"],
  ["multipart/x-zip", "application/zip"],
  ["audio/mp3", "audio/mpeg"],
  ["audio/x-wav", "audio/wav"],
  ["audio/wave", "audio/wav"],
  ["audio/vnd.wave", "audio/wav"],
  ["audio/x-m4a", "audio/mp4"],
]);

/** Servers may add to a type, as in "text/markdown; charset=utf-8". */
export const bareMimeType = (mimeType: string): string =>
  (mimeType.split(";", 1)[0] ?? "").trim().toLowerCase();

/** A type that the server takes. An unknown file is sent as plain bytes. */
export function inferAttachmentMimeType(fileName: string, declared?: string | null): string {
  const alias = aliases.get(declared ?? "");
  if (alias) return alias;
  const [ending = ""] = /\.[^.]*$/.exec(fileName) ?? [];
  const inferred = typesByEnding.get(ending.toLowerCase());
  // Many systems know Markdown as plain text only.
  if (inferred === "text/markdown" && (!declared || declared === "text/plain")) return inferred;
  if (declared && declared !== ANY_FILE && isAllowedAttachmentMimeType(declared)) return declared;
  return inferred ?? ANY_FILE;
}

/** With its dot; "" for a type that has none. The file's own ending is kept. */
export function attachmentExtensionForMimeType(mimeType: string, fileName = ""): string {
  if (!isAllowedAttachmentMimeType(mimeType)) return "";
  const [own] = /\.[a-z0-9][a-z0-9_+-]{0,31}$/i.exec(fileName) ?? [];
  const usual = [...typesByEnding].find(([, type]) => type === mimeType)?.[0];
  return own ?? usual ?? "";
}

export function attachmentKindForMimeType(mimeType: string): "image" | "file" {
  return isAttachmentImageMimeType(mimeType) ? "image" : "file";
}

export function attachmentsForThread<Attachment extends { threadKey: string }>(
  attachments: readonly Attachment[],
  threadKey: string | null | undefined,
): Attachment[] {
  return threadKey ? attachments.filter((attachment) => attachment.threadKey === threadKey) : [];
}

export function attachmentsForBot<Attachment extends { botId?: string | null }>(
  attachments: readonly Attachment[],
  botId: string | null | undefined,
): Attachment[] {
  return botId ? attachments.filter((attachment) => attachment.botId === botId) : [];
}
