import type { AiConsentStatus, AiRecipient } from "#contract/account/ai-consent.ts";

/** What stands in the place of the services. */
export function aiDataSharingPlaceholder(
  status: Pick<AiConsentStatus, "recipients"> | null,
  loadFailed: boolean,
): "empty" | "failed" | "loading" | null {
  if (status) return status.recipients.length === 0 ? "empty" : null;
  return loadFailed ? "failed" : "loading";
}

export const groupAiRecipients = (all: readonly AiRecipient[]) =>
  (["model", "voice", "memory"] as const)
    .map((use) => ({ use, recipients: all.filter((recipient) => recipient.use === use) }))
    .filter(({ recipients }) => recipients.length > 0);

/** A service that gets data for several uses has its policy listed once. */
export function aiPrivacyLinks(recipients: readonly AiRecipient[]) {
  const links = new Map<string, { name: string; url: string }>();
  for (const { name, privacyUrl: url } of recipients) {
    if (url) links.set(JSON.stringify([name, url]), { name, url });
  }
  return [...links.values()];
}
