/*
 * Sorts a failed load into a kind by reachability and status, then uses that kind and the wording
 * to decide whether a boot failure has a detail worth showing.
 */
import { errorStatus, isServerUnreachable } from "#shared/net/failures.ts";
import { errorText } from "./error-text.ts";

export type LoadFailureKind = "offline" | "session" | "server" | "other";

export function loadFailureKind(failure: unknown): LoadFailureKind {
  if (isServerUnreachable(failure)) return "offline";
  const status = failure instanceof Error ? errorStatus(failure) : undefined;
  if (status === 401) return "session";
  return status !== undefined && status >= 500 ? "server" : "other";
}

/**
 * The anchor binds only the first group: "HTTP 503" must open the text, while "timed out" matches
 * anywhere in it.
 */
const saysNothingNew =
  /^(?:internal server error|server error|http\s+5\d{2}\b|5\d{2}\b)|time[ -]?out|timed out/i;

/** What stands below a bot's computer that didn't start; null when the general text says it all. */
export function computerBootErrorDetail(failure: unknown): string | null {
  const kind = loadFailureKind(failure);
  if (kind === "offline" || kind === "server") return null;
  const text = errorText(failure, "");
  return text === "" || saysNothingNew.test(text) ? null : text;
}
