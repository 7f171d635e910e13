/*
 * Carries one error from a launch that failed to the next one, as JSON under a single key, so that
 * a later save replaces an earlier one. The record names the server and, where known, the build,
 * and reading gives it back only while the same server is selected. Errors are scrubbed before
 * they are written and again after they are read. Failures of the store are swallowed throughout.
 */
import type { AppInfo } from "#platform/runtime/app-info.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { truncatePlainText } from "#shared/text/plain-text.ts";
import { selectedServerOrigin, type StoreNow } from "./monitored-server.ts";
import { sanitizedError } from "./scrub.ts";

const KEY = "velmorix.startup-error";
const MAX_LENGTH = 8192;

export type AppIdentity = Pick<
  AppInfo,
  "applicationId" | "nativeApplicationVersion" | "nativeBuildVersion"
>;

/** With the build that it happened in. */
export interface SavedStartupError {
  error: Error;
  release: string | undefined;
  dist: string | undefined;
}

function build(identity: AppIdentity | undefined) {
  const {
    applicationId,
    nativeApplicationVersion: version,
    nativeBuildVersion: dist,
  } = identity ?? {};
  return applicationId && version && dist
    ? { release: `${applicationId}@${version}+${dist}`, dist }
    : {};
}

/** Keeps what ended the app for the next launch. Never fails: the app is ending already. */
export function saveStartupError(
  thrown: unknown,
  store: StoreNow | undefined,
  identity: AppIdentity | undefined,
): void {
  try {
    const { name, message, stack } = sanitizedError(thrown);
    const record = {
      server: selectedServerOrigin(store),
      ...build(identity),
      name: truncatePlainText(name, 128),
      message: truncatePlainText(message, 1024),
      ...(stack !== undefined && { stack: truncatePlainText(stack, 4096) }),
    };
    // The field limits count plain characters, but a line break or quote takes two in JSON. The
    // excess comes off the stack: at 8300 characters it is 108, so a stack of 4096 is limited to
    // 3988.
    const excess = JSON.stringify(record).length - MAX_LENGTH;
    if (excess > 0 && record.stack) {
      record.stack = truncatePlainText(record.stack, Math.max(0, record.stack.length - excess));
    }
    const text = JSON.stringify(record);
    // A record that is still too long is dropped, as the reader would refuse it anyway.
    if (text.length <= MAX_LENGTH) store?.writeNow(KEY, text);
  } catch {}
}

/** Only for the server that it happened with. */
export function readStartupError(store: StoreNow | undefined): SavedStartupError | undefined {
  try {
    const text = store?.readNow(KEY);
    if (!text || text.length > MAX_LENGTH) return undefined;
    const { server, name, message, stack, release, dist } = asRecord(JSON.parse(text));
    // A record of another server is passed over but not erased, so it can still be read if that
    // server is selected again.
    if (server !== selectedServerOrigin(store)) return undefined;
    if (typeof name !== "string" || typeof message !== "string") return undefined;
    const error = Object.assign(new Error(message), {
      name,
      ...(typeof stack === "string" && { stack }),
    });
    return {
      error: sanitizedError(error),
      release: typeof release === "string" ? release : undefined,
      dist: typeof dist === "string" ? dist : undefined,
    };
  } catch {
    return undefined;
  }
}

export function clearStartupError(store: StoreNow | undefined): void {
  try {
    store?.writeNow(KEY, "");
  } catch {} // It is then reported once more.
}
