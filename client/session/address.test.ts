/*
 * Checks how a typed server address is normalised, shown and probed. Some probes go over real
 * connections to local servers; where the reply itself matters, answerRequests supplies it
 * instead. Stubbed globals and fake timers are taken back after each test, so that the next one
 * meets the real network and clock.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { startServer } from "#service/server.ts";
import { answerRequests, noAnswer } from "#tests/network.ts";
import {
  apiBaseWarning,
  displayApiHost,
  normalizeApiBase,
  probeApiBase,
  usesCustomApiBase,
} from "./address.ts";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test.for([
  ["agents.example", "https://agents.example"],
  [" HTTPS://Me:pw@Agents.example:443/app?x#y ", "https://agents.example"],
  ["https://agents.example:8443/", "https://agents.example:8443"],
  ["http://localhost:3100", "http://localhost:3100"],
  ["http://192.168.1.20", "http://192.168.1.20"],
  ["HTTP://studio.local:80/x", "http://studio.local"],
  ["", "Enter a server URL"],
  ["https://a b", "That doesn’t look like a URL"],
  ["ftp://agents.example", "Use an http or https URL"],
  ["http://agents.example", "Public servers need https://"],
  ["http://169.254.169.254", "Public servers need https://"],
] as const)("%j becomes %j", ([typed, expected]) => {
  const result = normalizeApiBase(typed);
  expect(result.ok ? result.url : result.error).toBe(expected);
});

test("addresses as people see them", () => {
  expect(displayApiHost("https://agents.example:8443")).toBe("agents.example:8443");
  expect(displayApiHost("no address")).toBe("no address");
  expect(usesCustomApiBase("https://a.example", "https://a.example")).toBe(false);
  expect(apiBaseWarning("http://agents.example")).toMatch("HTTP only works on your local network");
  expect(apiBaseWarning("http://10.0.0.1")).toBeNull();
});

test("a server of ours is recognised, and a missing one noticed", async () => {
  const server = await startServer();
  expect(await probeApiBase(server.url)).toEqual({ ok: true, url: server.url });
  await server.close();
  expect(await probeApiBase(server.url)).toEqual({
    ok: false,
    error: "Could not reach that server",
  });
});

// The first two fail on the content: "true" is a string, and an error outweighs `ok: true`. The
// HTML raises a SyntaxError, which isHealthy turns into an empty answer; other errors would read
// as an unreachable server.
test.for([
  Response.json({ json: { ok: "true" } }),
  Response.json({ json: { ok: true }, error: "x" }),
  new Response("<html>"),
  new Response("gone", { status: 404 }),
])("another kind of server is told apart", async (reply) => {
  answerRequests(() => reply);
  expect(await probeApiBase("agents.example")).toEqual({
    ok: false,
    error: "That URL did not look like a Velmorix server",
  });
});

// After 301 and 302 fetch repeats a POST as a GET, so the probe has to ask the address it was led
// to once more.
test.for([301, 302, 307, 308])(
  "a redirect of kind %i leads to the address that answers",
  async (kind) => {
    const server = await startServer();
    onTestFinished(() => server.close());
    const front = createServer((request, response) => {
      response.writeHead(kind, { location: `${server.url}${request.url}` }).end();
    }).listen(0, "127.0.0.1");
    onTestFinished(() => void front.close());
    // Port 0 lets the system choose, so the port is known only once the server listens.
    await once(front, "listening");
    const { port } = Object(front.address());
    expect(await probeApiBase(`http://127.0.0.1:${port}`)).toEqual({ ok: true, url: server.url });
  },
);

// The first address may be used over http, and is refused only because the question went out over
// https. The second fails in normalizeApiBase already.
test.for(["http://192.168.1.20/rpc/health", "http://agents.example/rpc/health"])(
  "no redirect leads from a secure address to %s",
  async (url) => {
    const reply = Response.json({ json: { ok: true } });
    // A Response made by hand has an empty, read-only `url`; a property of its own hides that.
    Object.defineProperty(reply, "url", { value: url });
    answerRequests(() => reply);
    expect(await probeApiBase("agents.example")).toMatchObject({ ok: false });
  },
);

test("a server that never answers is given up", async () => {
  // Has to come before the probe, whose deadline of 8000 ms must start on the fake clock.
  vi.useFakeTimers();
  answerRequests(noAnswer);
  const probe = probeApiBase("agents.example");
  await vi.advanceTimersByTimeAsync(8000);
  expect(await probe).toEqual({ ok: false, error: "Could not reach that server" });
});
