import { afterEach, beforeEach } from "vitest";
import { saveApiBase } from "#client/account/server-change.ts";
import { signUp } from "#client/account/sign-in.ts";
import { rpc } from "#client/api/rpc.ts";
import { clearSessionToken } from "#client/session/session.ts";
import { clearSpace, selectSpace } from "#client/session/space.ts";
import { type Fault, orderFault, releaseHeld } from "#service/faults.ts";
import type { ServerOptions } from "#service/server.ts";
import { type TestServer, startTestServer } from "./test-server.ts";

export const person = { email: "ada@example.com", password: "correct horse", name: "Ada" };

interface TestServiceOptions extends ServerOptions {
  /**
   * How far the client has come when a test begins; each step includes those before it. "server":
   * it knows the address. "session": `person` has signed up. "space": their own space is selected.
   * "consent" (the default): they have allowed the example model to get their messages.
   */
  upTo?: "nothing" | "server" | "session" | "space" | "consent";
}

/** Call at the top of a test file: each test then has a new local service, and the client is at it. */
export function serviceForEachTest({ upTo = "consent", ...options }: TestServiceOptions = {}) {
  let server: TestServer;

  const service = {
    url: "",
    /** Removed after the test. The service keeps its data here, and the test may do so too. */
    folder: "",
    mails: [] as TestServer["mails"],
    /** The person's own space and its first bot, from "space" on. */
    spaceId: "",
    botId: "",
    /** Makes the next calls of a procedure late, lost or refused, or holds them until `release`. */
    fault: (fault: Fault) => orderFault(service.url, fault),
    release: () => releaseHeld(service.url),
    stop: () => server.stop(),
    /** After `stop`: at the same address, with all that it knew. */
    start: () => server.start(),
  };

  beforeEach(async () => {
    server = await startTestServer(options);
    const { url, folder, mails } = server;
    Object.assign(service, { url, folder, mails });
    if (upTo === "nothing") return;
    await saveApiBase(service.url);
    if (upTo === "server") return;
    await signUp(person.email, person.password, person.name);
    if (upTo === "session") return;
    const { current } = await rpc("spaces/list");
    await selectSpace(current.id);
    Object.assign(service, { spaceId: current.id, botId: current.bots[0]?.id });
    if (upTo === "space") return;
    const { scope, version } = await rpc("aiConsent/status");
    await rpc("aiConsent/allow", { scope, version, keys: ["model:example", "voice:example"] });
  });

  afterEach(async () => {
    // Screens go first: they would answer the end of the session with calls of their own.
    if (typeof document !== "undefined") (await import("@testing-library/react")).cleanup();
    await clearSessionToken();
    await clearSpace();
    await server.remove();
  });

  return service;
}
