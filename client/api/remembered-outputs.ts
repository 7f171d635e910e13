import type { ThreadSnapshot } from "#contract/messages/message.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { saveVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import { rememberMobileAvatarSnapshot } from "../thread/activity-feed.ts";
import { isMomentCurrent, type Moment } from "./moment.ts";

/** Two answers are worth more than their caller makes of them. */
export async function rememberOutput(
  procedure: string,
  output: unknown,
  moment: Moment,
  sentSpaceId: string | undefined,
): Promise<void> {
  if (procedure === "me") await rememberWhoAmI(output, moment, sentSpaceId);
  if (procedure === "threads/get" && isMomentCurrent(moment) && isThreadSnapshot(output)) {
    rememberMobileAvatarSnapshot(output, moment.snapshotOrder);
  }
}

/** Saved data may then be opened at the next start, before the server answers. */
async function rememberWhoAmI(
  output: unknown,
  { apiBase, sessionGeneration }: Moment,
  sentSpaceId: string | undefined,
) {
  const { userId, spaceId } = asRecord(output);
  if (typeof userId !== "string" || typeof spaceId !== "string") return;
  await saveVerifiedIntegrationsScope(sessionGeneration, {
    apiBase,
    userId,
    spaceId: sentSpaceId ?? spaceId,
    selectionId: sentSpaceId ?? null,
  });
}

function isThreadSnapshot(output: unknown): output is ThreadSnapshot {
  const { threadId, cursor } = asRecord(output);
  return typeof threadId === "string" && typeof cursor === "number";
}
