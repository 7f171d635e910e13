/*
 * Tests the names, addresses, tunnel frames and grants by which a node's screens are reached. Most
 * tables hold one good value beside near misses, each wrong in a single way. Schemas that aren't
 * strict drop unknown keys and strict ones refuse them, and the control frame is tested for both.
 */
import { expect, test } from "vitest";
import { ScreenDirectEndpointSchema, ScreenDirectGrantSchema } from "./direct-screen.ts";
import { SealedScreenControlSchema } from "./screen-control.ts";
import {
  NodeScreenIngressConfigSchema,
  screenIngressHostname,
  screenIngressPublicIpv4,
} from "./screen-ingress.ts";
import { NodeTunnelFrameSchema } from "./tunnel-frames.ts";

/**
 * Serves as a UUID and as a node identity, which takes 36 characters of lowercase hex and hyphens.
 */
const id = "4f4a5c0e-5f0b-4a3e-9d53-0d6f3f1f8a11";

// The base domain must end in ".example.com", dot included. The zone itself therefore fails, and
// so does "badexample.com", though it ends in the same letters. The last row fails for its
// capital.
test.each([
  ["screens.example.com", true],
  ["example.com", false],
  ["badexample.com", false],
  ["Screens.example.com", false],
])("nodes under %s in the zone example.com", (baseDomain, valid) => {
  const apiToken = "t".repeat(20);
  const dns = { provider: "cloudflare", zoneId: "0".repeat(32), zoneName: "example.com", apiToken };
  const { data } = NodeScreenIngressConfigSchema.safeParse({ version: 1, baseDomain, dns });
  // `data` is undefined after a failed parse, and a successful one fills in `autoEnroll` as false,
  // so this single check covers both outcomes.
  expect(data?.autoEnroll).toBe(valid ? false : undefined);
});

test("the public name of a node", () => {
  expect(screenIngressHostname(id, "example.com")).toBe(`${id}.example.com`);
  expect(() => screenIngressHostname(id.toUpperCase(), "example.com")).toThrow(
    "Invalid node identity for ingress",
  );
  // The identity passes here; the slash makes the joined name fail the hostname pattern, hence the
  // other message.
  expect(() => screenIngressHostname(id, "example.com/path")).toThrow("must match pattern");
});

test("the public address of a node", () => {
  expect(screenIngressPublicIpv4("8.8.8.8")).toBe("8.8.8.8");
  // A private address, a loopback address, an IPv6 address and a name all end in the same message.
  for (const address of ["10.0.0.1", "127.0.0.1", "2606:4700::1111", "example.com"]) {
    expect(() => screenIngressPublicIpv4(address)).toThrow("A public IPv4 address is required");
  }
});

// Only a second slash at the very start is refused, so "/a//b?c" passes.
test.each([
  ["/", true],
  ["/a//b?c", true],
  ["//other.example/a", false],
  ["a", false],
  ["/a\r\nHost: other.example", false],
  ["/a\\b", false],
])("a request through the tunnel for %j", (path, valid) => {
  const frame = { kind: "http", id, routeId: id, path };
  expect(NodeTunnelFrameSchema.safeParse(frame).success).toBe(valid);
});

test("a newer server may add to a control frame but not to what it has sealed", () => {
  const signal = {
    version: 1,
    routeId: id,
    action: "grant",
    leaseId: "lease",
    fence: 0,
    holder: "user:1",
    expiresAt: 2,
    issuedAt: 1,
  };
  const sealed = { signal, seal: "a".repeat(64) };
  const frame = { kind: "control", id, ...sealed };
  // The frame is a plain object, so `added` is dropped and the result equals the frame without it.
  expect(NodeTunnelFrameSchema.parse({ ...frame, added: 1 })).toEqual(frame);
  expect(SealedScreenControlSchema.parse(sealed)).toEqual(sealed);
  expect(SealedScreenControlSchema.safeParse({ ...sealed, added: 1 }).success).toBe(false);
  // The frame takes over the fields of the sealed schema but not its strictness. The nested signal
  // is still the strict schema, so an extra key there fails.
  const wider = { ...frame, signal: { ...signal, added: 1 } };
  expect(NodeTunnelFrameSchema.safeParse(wider).success).toBe(false);
});

// The endpoint must be an absolute `wss:` URL ending in "/screen", with no trailing slash, query,
// fragment or user name. A port is allowed.
test.each([
  ["wss://node.example:8443/screen", true],
  ["ws://node.example/screen", false],
  ["wss://node.example/screen/", false],
  ["wss://node.example/screen?a=1", false],
  ["wss://node.example/screen#a", false],
  ["wss://me@node.example/screen", false],
  ["/screen", false],
])("screen endpoint %s", (endpoint, valid) => {
  expect(ScreenDirectEndpointSchema.safeParse(endpoint).success).toBe(valid);
});

// Control needs both a non-empty lease and a fence, and a fence of 0 counts as one. A view must
// have null for both, and "armed" with a lease but no fence is refused.
test.each([
  ["control", "lease", 0, true],
  ["control", "", 0, false],
  ["control", "lease", null, false],
  ["view", null, null, true],
  ["view", null, 0, false],
  ["armed", "lease", null, false],
])("a grant to %s with lease %j and fence %s", (mode, controlLeaseId, controlFence, valid) => {
  const computer = { nodeId: "n", computerId: "c", spaceId: "s", storageId: "t", botId: "b" };
  const generations = { workspaceGeneration: 0, botGeneration: 0, computerGeneration: 0 };
  const times = { issuedAt: 1, admitBefore: 2, expiresAt: 3 };
  const names = { version: 1, jti: id, routeId: id, runtimeInstanceId: "r", lifecycleEpoch: 0 };
  const rights = { mode, controlLeaseId, controlFence };
  const grant = { ...computer, ...generations, ...times, ...names, ...rights };
  expect(ScreenDirectGrantSchema.safeParse(grant).success).toBe(valid);
});
