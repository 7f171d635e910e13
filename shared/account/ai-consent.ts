import type { AiConsentStatus, AiDataUse, AiRecipient } from "#contract/account/ai-consent.ts";
import { AI_CONSENT_REQUIRED } from "#contract/account/ai-disclosures.ts";
import type { ProcedureName } from "#contract/catalogue/procedures.ts";
import type { SettingsScope } from "#contract/primitives.ts";
import { asRecord } from "../net/as-record.ts";

/** Speech is sent in plain requests of its own, whose names the catalogue doesn't have. */
type DisclosingName = ProcedureName | "voice/speak" | "voice/transcribe";

/** A misspelt name would leave the person unasked. */
const disclosing: { names: DisclosingName[]; uses: AiDataUse[] }[] = [
  {
    names: [
      "threads/send",
      "artifacts/create",
      "threads/followUp",
      "threads/react",
      "threads/answer",
      "routines/create",
      "routines/update",
      "routines/testRun",
    ],
    uses: ["model", "memory"],
  },
  {
    names: ["voice/prepare", "voice/speak", "voice/transcribe", "voice/startStream"],
    uses: ["voice"],
  },
];

/** What a call discloses data to AI services for. */
export function aiDataUsesForProcedure(procedure: string, input: unknown): AiDataUse[] {
  const name = procedure.replaceAll(".", "/");
  const isSwitchingOff =
    name === ("routines/update" satisfies ProcedureName) && asRecord(input)["active"] === false;
  const found = disclosing.find(({ names }) => names.some((each) => each === name));
  return isSwitchingOff || !found ? [] : [...found.uses];
}

/** What a call is about. */
export interface AiConsentTarget {
  groupId?: string;
  botId?: string;
  routineId?: string;
  settingsScope?: SettingsScope;
}

export function aiConsentTarget(input: unknown): AiConsentTarget {
  const { groupId, botId, routineId, scope } = asRecord(input);
  return {
    ...(typeof groupId === "string" ? { groupId } : typeof botId === "string" && { botId }),
    ...(typeof routineId === "string" && { routineId }),
    ...((scope === "account" || scope === "space") && { settingsScope: scope }),
  };
}

export interface AiConsentGrant {
  scope: string;
  version: string;
  keys: string[];
}

export interface AiConsentPreflight {
  uses: readonly AiDataUse[];
  status: () => Promise<AiConsentStatus>;
  prompt: (recipient: AiRecipient, privacyUrl: string | undefined) => Promise<boolean>;
  allow: (grant: AiConsentGrant) => Promise<unknown>;
  /** Calls with the same key, such as those to one server and space, share a question. */
  coalesceKey?: string;
}

/** The call was not made, because the person has not allowed what it discloses. */
export class AiConsentBlocked extends Error {
  override name = "AiConsentBlocked";

  constructor(message: string = AI_CONSENT_REQUIRED, cause?: unknown) {
    super(message, cause === undefined ? undefined : { cause });
  }
}

const openQuestions = new Map<string, Promise<void>>();

/** Resolves once the person has allowed every recipient that the uses need. */
export async function ensureAiDataConsent(preflight: AiConsentPreflight): Promise<void> {
  const { uses } = preflight;
  if (uses.length === 0) return;
  try {
    const status = await preflight.status();
    const needed = status.recipients.filter(({ allowed, use }) => !allowed && uses.includes(use));
    // One question at a time, and none after a refusal.
    for (const recipient of needed) await shareQuestion(preflight, status, recipient);
  } catch (error) {
    throw new AiConsentBlocked(error instanceof Error ? error.message : undefined, error);
  }
}

function shareQuestion(
  preflight: AiConsentPreflight,
  status: AiConsentStatus,
  recipient: AiRecipient,
): Promise<void> {
  const { scope, version } = status;
  const key = [preflight.coalesceKey ?? "", scope, version, recipient.key].join("\0");
  const open = openQuestions.get(key);
  if (open) return open;
  const question = askAndAllow(preflight, status, recipient).finally(() => {
    openQuestions.delete(key);
  });
  openQuestions.set(key, question);
  return question;
}

async function askAndAllow(
  { prompt, allow }: AiConsentPreflight,
  { scope, version, privacyUrl }: AiConsentStatus,
  recipient: AiRecipient,
): Promise<void> {
  if (!(await prompt(recipient, privacyUrl))) throw new Error(AI_CONSENT_REQUIRED);
  await allow({ scope, version, keys: [recipient.key] });
}
