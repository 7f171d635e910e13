import { asRecord } from "#shared/net/as-record.ts";

/** A browser couldn't load a script of the app. A phone has them all. */
export const isMissingScript = (failure: unknown): boolean =>
  asRecord(failure)["name"] === "AsyncRequireError" || isOtherContent(failure);

/** Some servers answer with a page in place of a file that they don't have. */
const isOtherContent = (failure: unknown) =>
  /^Chunk .* did not finish registering/.test(String(asRecord(failure)["message"]));

/**
 * Whether the server has replaced the running version of the app, and its scripts with it. Only
 * loading the page again helps then.
 */
export async function isScriptGone(failure: unknown): Promise<boolean> {
  if (isOtherContent(failure)) return true;
  const address = isMissingScript(failure) && asRecord(failure)["request"];
  if (typeof address !== "string") return false;
  const answer = await fetch(address, { method: "HEAD", cache: "no-store" }).catch(() => undefined);
  return answer?.status === 404 || answer?.status === 410;
}
