/*
 * Plays through the link to a payment wallet with one row for each user. The state is never
 * stored: status works it out from the start time on each request, so a link becomes connected
 * merely because time passes. Connecting and disconnecting change the row and then answer through
 * status.
 */
import { randomBytes } from "node:crypto";
import type { PaymentWalletStatus } from "#contract/account/wallet.ts";
import type { Context, Procedures, Service } from "../context.ts";
import { authorizationAddress } from "../integrations/authorization-page.ts";

/** There is no provider: this long after it began, a link counts as confirmed. */
const confirmationDelay = 6000;
const codeLifetime = 10 * 60_000;

/** The link to a payment wallet. */
export function wallet({ store }: Service) {
  const links = store.table<{ id: string; userCode: string; startedAt: number }>("wallets");

  function status({ user, origin }: Context): PaymentWalletStatus {
    const link = links.get(user.id);
    if (!link) return { status: "disconnected" };
    // A link begun at 10:00:00 is connecting until 10:00:06 and connected from then on. The time
    // shown is worked out from the start, so it is the same on each request.
    const confirmedAt = link.startedAt + confirmationDelay;
    if (confirmedAt <= Date.now()) {
      return { status: "connected", connectedAt: new Date(confirmedAt).toISOString() };
    }
    return {
      status: "connecting",
      verificationUrl: authorizationAddress(origin, { name: "Example Wallet" }),
      userCode: link.userCode,
      expiresAt: new Date(link.startedAt + codeLifetime).toISOString(),
    };
  }

  return {
    paymentWallet: {
      status: ({ context }) => status(context),
      connect({ context }) {
        const { id } = context.user;
        // Four bytes give eight hex digits. The pattern isn't global and so matches the first four
        // alone: 9F3A07C1 becomes 9F3A-07C1.
        const userCode = randomBytes(4).toString("hex").toUpperCase().replace(/..../, "$&-");
        // A second connect keeps the row as it is. The first code stays valid for display, and the
        // new one is dropped.
        if (!links.get(id)) links.save({ id, userCode, startedAt: Date.now() });
        return status(context);
      },
      disconnect({ context }) {
        links.remove(context.user.id);
        return status(context);
      },
    },
  } satisfies Procedures;
}
