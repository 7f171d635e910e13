import type { Me } from "#contract/account/me.ts";
import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import type { ThreadSnapshot } from "#contract/messages/message.ts";
import { asRecord } from "#shared/net/as-record.ts";
import { noteMe } from "../session/known-me.ts";
import { saveVerifiedIntegrationsScope } from "../session/verified-scope.ts";
import { rememberMobileAvatarSnapshot } from "../thread/activity-feed.ts";
import { isMomentCurrent, type Moment } from "./moment.ts";

/** Two answers are worth more than their caller makes of them. */
export async function rememberOutput(
  procedure: ProcedureName,
  output: unknown,
  moment: Moment,
  sentSpaceId: string | undefined,
): Promise<void> {
  if (procedure === "me" && isMe(output)) await rememberWhoAmI(output, moment, sentSpaceId);
  if (procedure === "threads/get" && isMomentCurrent(moment) && isThreadSnapshot(output)) {
    rememberMobileAvatarSnapshot(output, moment.snapshotOrder);
  }
}

function isMe(output: unknown): output is Me {
  const { userId, spaceId } = asRecord(output);
  return typeof userId === "string" && typeof spaceId === "string";
}

/** Saved data may then be opened at the next start, before the server answers. */
async function rememberWhoAmI(
  me: Me,
  { apiBase, sessionGeneration, isNameCurrent }: Moment,
  sentSpaceId: string | undefined,
) {
  const selectionId = sentSpaceId ?? null;
  if (isNameCurrent?.()) noteMe(me, { apiBase, sessionGeneration, selectionId });
  await saveVerifiedIntegrationsScope(sessionGeneration, {
    apiBase,
    userId: me.userId,
    spaceId: selectionId ?? me.spaceId,
    selectionId,
  });
}

function isThreadSnapshot(output: unknown): output is ThreadSnapshot {
  const { threadId, cursor } = asRecord(output);
  return typeof threadId === "string" && typeof cursor === "number";
}
