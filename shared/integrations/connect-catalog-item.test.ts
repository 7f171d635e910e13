/*
 * Runs the connection flow against stubs for the server and the browser, and checks the labels and
 * the connected state of an app's accounts. `connect` scripts the answers to successive polls and
 * records polls and opened addresses in `seen`, which a test reads once `result` has settled. Fake
 * timers let the pauses between polls pass at once.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Connection } from "#contract/tools/connections.ts";
import { isCatalogItemConnected, nextCatalogAccountLabel } from "./catalog-accounts.ts";
import { type ConnectOptions, connectCatalogItem } from "./connect-catalog-item.ts";

const app = {
  connectorId: "composio",
  slug: "mail",
  name: "Mail",
  logo: null,
  connected: false,
  noAuth: false,
};

const account = (status: Connection["status"], displayName = "Mail", connectorId = "composio") => ({
  id: displayName,
  connectorId,
  provider: "mail",
  displayName,
  status,
  capabilities: [],
  createdAt: "",
});

// Numbering starts at the count of connected accounts plus one. A connected "Work" therefore gives
// "Mail 2" although "Mail" is free, and a connected "Mail 2" starts at 2, finds it taken and gives
// "Mail 3".
it.each([
  [[], "Mail", false],
  [[account("connected")], "Mail 2", true],
  [[account("pending")], "Mail 2", false],
  [[account("connected", "Work")], "Mail 2", true],
  [[account("connected", "Mail 2")], "Mail 3", true],
  [[account("revoked"), account("error")], "Mail", false],
  [[account("connected", "Mail", "pipedream")], "Mail", false],
])("labels the next account and tells whether the app is connected (%#)", (all, label, is) => {
  expect(nextCatalogAccountLabel(all, app)).toBe(label);
  expect(isCatalogItemConnected(all, app)).toBe(is);
});

const beginAt = (authorizationUrl: string | null) => ({
  begin: async () => ({ connectionId: "c", authorizationUrl }),
});

describe("connecting", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  type Answer = Connection["status"] | Error;

  function connect(answers: Answer[], more: Partial<ConnectOptions> = {}, noAuth = false) {
    const seen = { polls: 0, opened: new Array<string>() };
    const result = connectCatalogItem({ ...app, noAuth }, [], {
      ...beginAt("https://example.com/in"),
      async complete() {
        // Polls beyond the script answer "pending", so an empty script never finishes signing in.
        const answer = answers[seen.polls++] ?? "pending";
        if (answer instanceof Error) throw answer;
        return account(answer);
      },
      openUrl: async (address) => void seen.opened.push(address),
      signal: new AbortController().signal,
      ...more,
    });
    return { result, seen };
  }

  const gone = Object.assign(new Error("Gone"), { code: "NOT_FOUND" });

  // A thrown "Offline" and the status "error" each use up one attempt, so the first row connects
  // on its fourth poll. The last row uses up all 45 attempts.
  it.each<[Answer[], string, number]>([
    [["pending", new Error("Offline"), "error", "connected"], "connected", 4],
    [["pending", "revoked"], "aborted", 2],
    [[gone], "aborted", 1],
    [[], "pending", 45],
  ])("ends %j as %s", async (answers, status, polls) => {
    const { result, seen } = connect(answers);
    await vi.runAllTimersAsync();
    expect(await result).toMatchObject({ status });
    expect(seen).toEqual({ polls, opened: ["https://example.com/in"] });
  });

  it.each([
    [true, 0],
    [false, 1],
  ])("without a page polls only for an app with a sign-in", async (noAuth, polls) => {
    const { result, seen } = connect(["connected"], beginAt(null), noAuth);
    expect(await result).toMatchObject({ status: "connected" });
    expect(seen).toEqual({ polls, opened: [] });
  });

  it("ends a wait at once when it is aborted", async () => {
    const stop = new AbortController();
    const { result } = connect([], { signal: stop.signal });
    // The first poll has answered by now and the wait is in its 2000 ms pause. The clock isn't
    // moved again, so the result can only arrive if the abort itself ends the pause.
    await vi.advanceTimersByTimeAsync(500);
    stop.abort();
    expect(await result).toEqual({ status: "aborted" });
  });

  it("drops a success that arrives after the caller has moved on", async () => {
    // True until the first poll is counted, so the checks before it pass and the one after the
    // answer fails. `seen` is read only after `begin` has been awaited, when it is already
    // assigned.
    const { result, seen } = connect(["connected"], { isCurrent: (): boolean => seen.polls === 0 });
    expect(await result).toEqual({ status: "aborted" });
  });

  it.each(["javascript:alert(1)", "tel:123", "tovela://sign-in", "/page"])(
    "refuses to open %s",
    async (authorizationUrl) => {
      // The address is checked before `openUrl` is called, so the refusal leaves nothing opened
      // and nothing polled.
      const { result, seen } = connect([], beginAt(authorizationUrl));
      await expect(result).rejects.toBeInstanceOf(Error);
      expect(seen).toEqual({ polls: 0, opened: [] });
    },
  );
});
