/*
 * Checks what a user may enter for a model connection: the connect form as a whole, the number
 * fields, Cloudflare ids and custom headers. The tables pair an input with the exact issues or
 * value expected, so a changed message or a changed order of issues fails here too.
 */
import { expect, test } from "vitest";
import { cloudflareModelRouting } from "./cloudflare.ts";
import { ModelConnectInputSchema } from "./connections.ts";
import { ModelHeadersSchema, modelHeadersInput, parseModelHeaders } from "./headers.ts";
import {
  parseModelContextWindow,
  parseModelMaxImagesPerPrompt,
  parseModelMaxTokens,
  usableModelId,
} from "./limits.ts";

/**
 * Complete as it stands, so that the rows built on it fail only for what they add.
 */
const compatible = { provider: "openai-compatible", baseUrl: "http://a", modelId: "m" };
const shortKey = "apiKey: API key must contain at least 8 characters";
const gatewayIds = "Cloudflare AI Gateway needs an account ID and a gateway ID.";

// " abc     " is nine characters long but three once trimmed, and because it isn't blank,
// `maxTokens` doesn't excuse it. A null `maxTokens` does excuse a missing key. Cloudflare ids may
// be absent, as the gateway row with only a key shows, but an id that is given must be usable, and
// "" counts as given.
test.each([
  [{ provider: "x" }, [shortKey]],
  [{ provider: "x", apiKey: " abc     ", maxTokens: 5 }, [shortKey]],
  [{ provider: "x", apiKey: "12345678" }, []],
  [{ provider: "x", maxTokens: null }, []],
  [
    { provider: "openai-compatible", modelId: " " },
    [
      "baseUrl: Base URL is required for OpenAI-compatible models",
      "modelId: Model id is required for OpenAI-compatible models",
    ],
  ],
  [
    { ...compatible, maxTokens: 4096, contextWindow: 4096 },
    ["maxTokens: Maximum output tokens must leave room for input"],
  ],
  [{ ...compatible, maxTokens: 4095, contextWindow: 4096 }, []],
  [
    { provider: "cloudflare-workers-ai", accountId: "", gatewayId: "", maxTokens: 1 },
    ["accountId: Cloudflare Workers AI needs an account ID."],
  ],
  [
    { provider: "cloudflare-ai-gateway", accountId: "a".repeat(65), gatewayId: "/", maxTokens: 1 },
    [`accountId: ${gatewayIds}`, `gatewayId: ${gatewayIds}`],
  ],
  [{ provider: "cloudflare-ai-gateway", apiKey: "12345678" }, []],
  [
    { ...compatible, headers: { Authorization: "Bearer hunter2" } },
    ["headers,Authorization: Invalid custom headers"],
  ],
])("connecting %j", (input, expected) => {
  // An accepted input has no error and gives an empty list. Joining a path without a separator
  // puts commas between its parts, hence "headers,Authorization".
  const issues = ModelConnectInputSchema.safeParse(input).error?.issues ?? [];
  expect(issues.map(({ path, message }) => `${path.join()}: ${message}`)).toEqual(expected);
  // The value of a refused header must not leak into the issues, which may be shown or logged.
  expect(JSON.stringify(issues)).not.toContain("hunter2");
});

// The text is read as JavaScript reads numbers, so "1e3" and "0x10" pass. An empty text becomes 0
// and falls below the minimum of 1.
test.each([
  ["131072", 131_072],
  ["131073", undefined],
  [" 42 ", 42],
  ["4.0", 4],
  ["4.5", undefined],
  ["1e3", 1000],
  ["0x10", 16],
  ["0", undefined],
  ["-5", undefined],
  ["", undefined],
  ["Infinity", undefined],
])("%j tokens", (text, expected) => {
  expect(parseModelMaxTokens(text)).toBe(expected);
});

test("other limits", () => {
  expect(parseModelContextWindow("2147483647")).toBe(2_147_483_647);
  expect(parseModelContextWindow("2147483648")).toBeUndefined();
  expect(parseModelMaxImagesPerPrompt("1000")).toBe(1000);
  expect(parseModelMaxImagesPerPrompt("5", false)).toBeUndefined();
  // Only the exact lower-case words stand for a missing value, so "NULL" stays an id.
  expect([" m ", "null", "undefined", " ", "NULL", 5].map(usableModelId)).toEqual([
    "m",
    null,
    null,
    null,
    "NULL",
    null,
  ]);
});

test("where a Cloudflare model is found", () => {
  const ids = { accountId: " acc ", gatewayId: "gate" };
  const routing = (provider: string, given = ids) => cloudflareModelRouting({ provider, ...given });
  expect(routing("cloudflare-ai-gateway")).toEqual({ accountId: "acc", gatewayId: "gate" });
  expect(routing("cloudflare-ai-gateway", { ...ids, gatewayId: "" })).toBeUndefined();
  expect(routing("cloudflare-workers-ai")).toEqual({ accountId: "acc" });
  expect(routing("openai")).toBeUndefined();
});

test("custom headers", () => {
  const headers = { " X-Team ": "a b", Via: "~" };
  const rows = Object.entries(headers).map(([name, value]) => ({ name, value }));
  expect(ModelHeadersSchema.parse(headers)).toEqual({ "X-Team": "a b", Via: "~" });
  expect(modelHeadersInput(rows)).toEqual({ "X-Team": "a b", Via: "~" });
  expect(modelHeadersInput([])).toEqual({});
  expect(modelHeadersInput(null)).toBeUndefined();
});

// In order: a reserved prefix, two names equal after trimming and lower-casing, a line break, an
// empty value, and nine headers where eight are allowed.
test.each([
  { "Proxy-X": "a" },
  { "X-A": "a", "x-a ": "b" },
  { "X-A": "a\nb" },
  { "X-A": "" },
  { a: "x", b: "x", c: "x", d: "x", e: "x", f: "x", g: "x", h: "x", i: "x" },
])("refuses the headers %j", (headers) => {
  // Rows and records have separate schemas, so both ways in are tried. The anchored pattern proves
  // that the message names no header.
  const rows = Object.entries(headers).map(([name, value]) => ({ name, value }));
  expect(() => modelHeadersInput(rows)).toThrow(/^Invalid custom headers$/);
  expect(() => parseModelHeaders(headers)).toThrow(/^Invalid custom headers$/);
});
