/*
 * Keeps, for each user, the keys of the outside services that may receive data, and reports them
 * beside a fixed list of recipients. Both changes rewrite the user's single row and answer with
 * the full status, so the client needn't ask again.
 */
import { AI_DISCLOSURE_VERSION } from "#contract/account/ai-disclosures.ts";
import type { Procedures, Service } from "../context.ts";
import type { User } from "../sign-in/auth.ts";

interface Consent {
  /** The user's. */
  id: string;
  /**
   * Keys of recipients. A user without a row has allowed nothing.
   */
  keys: string[];
}

const recipients = [
  {
    key: "model:example",
    name: "Example Models",
    use: "model" as const,
    detail: "Runs the bots of this server. It only repeats what you write.",
    privacyUrl: "https://example.com/privacy",
  },
  {
    key: "voice:example",
    name: "Example Voices",
    use: "voice" as const,
    detail: "Listens to you and speaks for the bots.",
    privacyUrl: "https://example.com/voices/privacy",
  },
  {
    key: "memory:example",
    name: "Example Memory",
    use: "memory" as const,
    detail: "Would keep what bots remember. No bot of this server uses it.",
  },
];

/** Which outside services the user has allowed to receive data. */
export function consent({ store }: Service) {
  const consents = store.table<Consent>("consents");
  const allowed = (user: User) => consents.get(user.id)?.keys ?? [];

  // Without uses the whole list is returned, memory included. An empty uses array matches no
  // recipient.
  const status = (user: User, uses?: readonly string[]) => ({
    scope: user.id,
    version: AI_DISCLOSURE_VERSION,
    privacyUrl: "https://example.com/velmorix/privacy",
    recipients: recipients
      // `uses` asks what an action needs, and no action here needs the memory service.
      .filter(({ use }) => !uses || (uses.includes(use) && use !== "memory"))
      .map((recipient) => ({ ...recipient, allowed: allowed(user).includes(recipient.key) })),
  });

  return {
    aiConsent: {
      status: ({ input, context }) => status(context.user, input?.uses),
      allow({ input, context: { user } }) {
        // The set keeps a key from being stored twice: a and b, joined by b and c, become a, b, c.
        consents.save({ id: user.id, keys: [...new Set([...allowed(user), ...input.keys])] });
        return status(user);
      },
      revoke({ input, context: { user } }) {
        // A null key withdraws everything. With a and b allowed, revoking a leaves b, and revoking
        // null leaves nothing.
        const keys = allowed(user).filter((key) => input.key !== null && key !== input.key);
        consents.save({ id: user.id, keys });
        return status(user);
      },
    },
  } satisfies Procedures;
}
