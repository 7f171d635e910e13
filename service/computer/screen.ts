import { createHmac } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { json } from "node:stream/consumers";
import { z } from "zod";
import { screenCapabilityExpiresAt } from "#shared/computer/screen-readiness.ts";
import { timingSafeStringEqual } from "#shared/server/secrets/bearer-token.ts";
import type { Faults } from "../faults.ts";
import { Refusal } from "../sign-in/auth.ts";
import type { Store } from "../store.ts";
import { type ComputerRow, computersIn, leaseOf, stateOf } from "./computers.ts";
import { desktopPage } from "./desktop-page.ts";

export const SCREEN_PATH = "/novnc/session/";

/** Clients ask for a new address from ten minutes before the end. */
const CAPABILITY_MS = 2 * 3_600_000;

type Mode = "view" | "control";

const DesktopSchema = z.object({ notes: z.string().max(100_000), isHuman: z.boolean() });

/** One for control is signed with the lease, and so is worthless once that has ended. */
function capability(computer: ComputerRow, mode: Mode, expiresAt: number) {
  const lease = mode === "control" ? leaseOf(computer)?.id : "";
  const signature = createHmac("sha256", computer.secret)
    .update(JSON.stringify([mode, expiresAt, lease ?? null]))
    .digest("base64url");
  return `${expiresAt}.${computer.id}.${signature}`;
}

export const screenPath = (computer: ComputerRow, mode: Mode) =>
  `${SCREEN_PATH}${mode}/${capability(computer, mode, Date.now() + CAPABILITY_MS)}/screen.html`;

/**
 * Serves a screen's page, and the desktop that the page shows and changes. A fault ordered for
 * "screen page" answers with its status, or has the code "silent" or "disconnected".
 */
export function createScreens(store: Store, faults: Faults) {
  const computers = computersIn(store);

  function admit(path: string) {
    const [kind, presented = "", file] = path.slice(SCREEN_PATH.length).split("/");
    const mode: Mode = kind === "control" ? kind : "view";
    const computer = computers.get(presented.split(".")[1] ?? "");
    const expiresAt = screenCapabilityExpiresAt(path) ?? 0;
    const isValid =
      computer && timingSafeStringEqual(presented, capability(computer, mode, expiresAt));
    if (!isValid || expiresAt <= Date.now()) {
      throw new Refusal(403, "FORBIDDEN", "This address is not valid.");
    }
    if (stateOf(computer) !== "running") {
      throw new Refusal(503, "UNAVAILABLE", "The computer is not running.");
    }
    return { computer, mode, file };
  }

  return async (request: IncomingMessage, response: ServerResponse, path: string) => {
    const { mode, file } = admit(path);
    response.setHeader("cache-control", "no-store");
    if (file !== "desktop") {
      const fault = await faults.strike("screen page", response);
      if (fault?.status !== undefined) throw new Refusal(fault.status, "FAULT", "No screen.");
      response.writeHead(200, { "content-type": "text/html; charset=utf-8" });
      response.end(desktopPage(mode, fault?.code));
      return;
    }
    if (request.method === "POST") {
      if (mode !== "control") throw new Refusal(403, "FORBIDDEN", "Take control first.");
      const sent = DesktopSchema.safeParse(await json(request).catch(() => null));
      if (!sent.success) throw new Refusal(400, "BAD_REQUEST", "That is no desktop.");
      // Again, since the lease may have ended while the body arrived.
      computers.change(admit(path).computer, { desktop: sent.data });
    }
    const { desktop } = admit(path).computer;
    response.writeHead(200, { "content-type": "application/json" }).end(JSON.stringify(desktop));
  };
}
