/*
 * Checks, mostly through tables of cases, how a screen's address is chosen and kept, how a page's
 * messages are read, and how a probe and a repeated read end. Requests and reads are passed in as
 * fakes, so nothing here touches the network. Time is passed in as well: the current moment is 0
 * wherever an expiry counts.
 */
import { expect, test } from "vitest";
import { readScreenUrl } from "./read-screen-url.ts";
import { screenPageState, screenPageStatus } from "./screen-page.ts";
import { embeddableScreenUrl, retainScreenSource } from "./screen-url.ts";

// A loopback host is swapped for the server's, while port, path, query and fragment stay. The
// first case ends as plain http at a public host and is refused. In the fourth the server is
// itself loopback, so the host stays. A bare path doesn't parse without a base.
test.for([
  ["http://127.0.0.1:6080/a", "https://app.example.com", null],
  ["https://127.0.0.1:6080/a", "https://app.example.com", "https://app.example.com:6080/a"],
  ["http://localhost:6080/a?b#c", "http://192.168.1.2:3100", "http://192.168.1.2:6080/a?b#c"],
  ["http://127.0.0.1:6080/a", "http://localhost:3100", "http://127.0.0.1:6080/a"],
  ["javascript:alert(1)", "http://localhost:3100", null],
  ["/novnc/session/view/1.a", "http://localhost:3100", null],
] as const)("%s at the server %s is loaded as %s", ([url, server, loaded]) => {
  expect(embeddableScreenUrl(url, server)).toBe(loaded);
});

/**
 * The expiry in milliseconds leads the path segment after the kind: 20 minutes gives 1200000. The
 * connection number differs with it, which must not make two addresses different streams.
 */
const address = (minutes: number, kind = "view", lease = "view") =>
  `https://a.test/novnc/session/${kind}/${minutes * 60_000}.key${minutes}/a.html#tovelaConnection=${minutes}&tovelaLease=${lease}`;

test.for([
  ["a renewal", address(20), address(80), false],
  ["a renewal shortly before the end", address(14), address(80), true],
  ["an address that ends sooner", address(14), address(13), false],
  ["control", address(20), address(20, "control"), true],
  ["another lease", address(20, "control", "a"), address(20, "control", "b"), true],
  ["a direct page for input", "https://a.test/?view_only=1", "https://a.test/?view_only=0", true],
] as const)("whether %s replaces the loaded page", ([, loaded, next, isTaken]) => {
  // With `now` at 0 the minutes are the time left. 20 minutes are 1,200,000 ms, above the swap
  // window of 900,000, so the page stays; 14 minutes are 840,000, so it is replaced.
  expect(retainScreenSource(loaded, next, 0)).toBe(isTaken ? next : loaded);
});

// A state stands alone or with exactly a connection and a mode. The id of 101 characters is one
// over the limit.
test.for([
  [{ tovelaScreen: "connected" }, "connected"],
  [{ tovelaScreen: "failed", connectionId: "1", mode: "view" }, "failed"],
  [{ tovelaScreen: "connected", more: 1 }, null],
  [{ tovelaScreen: "connected", connectionId: "1".repeat(101), mode: "view" }, null],
  [{ tovelaScreen: "connected", connectionId: "1", mode: "armed" }, null],
  [{ tovelaScreen: "asleep" }, null],
  [["connected"], null],
] as const)("the message %j is the state %s", ([message, state]) => {
  expect(screenPageState(JSON.stringify(message))).toBe(state);
});

/**
 * A constructed `Response` has an empty `url` behind a getter, and the probe skips its comparison
 * for an empty one, so an own property is laid over it.
 */
const answerFrom = (url: string) => async () =>
  Object.defineProperty(new Response("", { status: 503 }), "url", { value: url });

test("a probe tells a redirect from an answer whose address only lacks the fragment", async () => {
  const url = "https://a.test/screen#tovelaConnection=1";
  expect(await screenPageStatus(url, answerFrom("https://a.test/screen"))).toBe(503);
  expect(await screenPageStatus(url, answerFrom("https://a.test/sign-in"))).toBe(0);
  expect(await screenPageStatus(url, () => Promise.reject(new Error("Offline")))).toBeNull();
});

// A number is a read that throws with that status, null an answer without an address. The last try
// decides: 503, 503, null ends with null, not with 503. A 403 ends the read after one request.
test.for([
  [[null, 503, "a"], "a", 3],
  [[503, 503, null], null, 3],
  [[null, null, 503], 503, 3],
  [[403, "a"], 403, 1],
] as const)("the answers %j end the read with %s", async ([answers, outcome, requests]) => {
  let asked = 0;
  async function read() {
    const answer = answers[asked++] ?? null;
    if (typeof answer === "number") throw Object.assign(new Error("No"), { status: answer });
    return { url: answer };
  }
  // Turns a rejection into its status, so that one column can hold either kind of outcome.
  const result = await readScreenUrl(read, { attempts: 3, delayMs: 0 }).catch(
    (error: { status: number }) => error.status,
  );
  expect([result, asked]).toEqual([outcome, requests]);
});
