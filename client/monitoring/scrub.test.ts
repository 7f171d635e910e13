/*
 * Pins down what the scrubbers of texts, errors, crash events and logged values remove and what
 * they keep, and that correlation headers can be read back. The inputs are small literals compared
 * with the whole expected output, so a change to a pattern or to the order of replacements shows
 * up here.
 */
import { expect, test } from "vitest";
import { cpuTime } from "#tests/cpu-time.ts";
import { clientCorrelationHeaders, responseCorrelation } from "./correlation.ts";
import { redactBindings, redactSensitiveText } from "./redact.ts";
import {
  sanitizedError,
  sanitizeMonitoringEvent,
  scrubMonitoringText,
  stripMonitoringUrl,
} from "./scrub.ts";

// The rows pass through the general redaction first and then the replacements for screens and user
// folders. "Ada Byron" goes whole because a Windows folder name ends at a separator or line break,
// not at a space, while the screen path stops before the closing bracket.
test.for([
  ["ask ada.b+c@mail.example.com now", "ask [Redacted] now"],
  ["ada@localhost", "ada@localhost"],
  ['{"Password" : "a\\"b","x":"y"}', '{"Password":"[Redacted]","x":"y"}'],
  [
    '{"access_token":"abc","client_secret":"d e"}',
    '{"access_token":"[Redacted]","client_secret":"[Redacted]"}',
  ],
  ["authorization: bearer abc.def", "authorization=[Redacted] [Redacted]"],
  ["bearer   abc;next", "Bearer [Redacted];next"],
  ["?api_key=12&page=2", "?api_key=[Redacted]"],
  ["used sk-abcdefgh12345 and eyJh.eyJz.c2ln", "used [Redacted] and [Redacted]"],
  ["at C:\\Users\\Ada Byron\\app\\main.ts:1", "at [user]\\app\\main.ts:1"],
  ["(https://a.test/novnc/session/view/1.k/a.html#b)", "(https://a.test/novnc/session/[screen])"],
  ["at /home/ada/app/main.ts", "at /[user]/app/main.ts"],
])("%s becomes %s", ([text, scrubbed]) => {
  expect(scrubMonitoringText(text!)).toBe(scrubbed);
});

// These 400,000 characters could all belong to the name before an "@" that never comes. A pattern
// that began again at each letter would need time that grows with the square of the length.
test("long texts without an address take no longer than others", () => {
  const text = "a.".repeat(200_000);
  expect(cpuTime(() => expect(redactSensitiveText(text)).toBe(text))).toBeLessThan(1000);
});

test("an error is copied with five links of its chain at most", () => {
  // The loop wraps from the inside out, so "link 1" is outermost and "token=1" is sixth. Five
  // errors have been seen by then, and the marker takes its place.
  let error = new Error("token=1");
  for (let link = 5; link > 0; link -= 1) error = new Error(`link ${link}`, { cause: error });
  const messages: string[] = [];
  for (let link: unknown = sanitizedError(error); link instanceof Error; link = link.cause) {
    messages.push(link.message);
  }
  expect(messages).toEqual(["link 1", "link 2", "link 3", "link 4", "link 5", "[Truncated cause]"]);

  // This error is its own cause, so the copy stops at the second meeting, well before the limit of
  // five. The numeric code is dropped because only string codes are copied.
  const loop = Object.assign(new Error("loop"), { code: 7, meta: { a: { b: ["token=1"] } } });
  loop.cause = loop;
  const copy = sanitizedError(loop);
  expect(copy).toMatchObject({ meta: { a: { b: ["token=[Redacted]"] } } });
  expect(copy).not.toHaveProperty("code");
  expect(copy.cause).toEqual(new Error("[Truncated cause]"));
  expect([sanitizedError(5).message, sanitizedError("secret: x").message]).toEqual([
    "Unknown failure",
    "secret=[Redacted]",
  ]);
});

test("a report says what failed, not to whom", () => {
  // Sixty-four lowercase hex digits are the one form of user id that a report accepts.
  const id = "a".repeat(64);
  const frame = { filename: "https://host.example/app.js?token=1", vars: { name: "Ada" } };
  const event = {
    request: { url: "https://host.example/chat?q=love#1", headers: { cookie: "x" }, data: "y" },
    user: { id: "ada", email: "ada@example.com", ip_address: "1.2.3.4" },
    exception: { values: [{ value: "secret=1", stacktrace: { frames: [frame] } }] },
    extra: { prompt: "x" },
    server_name: "Ada's phone",
  };
  expect(sanitizeMonitoringEvent(event, id)).toEqual({
    request: { url: "https://host.example/chat" },
    user: { id, ip_address: null },
    exception: {
      values: [
        {
          value: "secret=[Redacted]",
          stacktrace: { frames: [{ filename: "https://host.example/app.js" }] },
        },
      ],
    },
  });
  // The first call has already changed this event and given it a valid id. The uppercase id fails
  // the check, and the old one doesn't survive because the user is rebuilt on each call.
  expect(sanitizeMonitoringEvent(event, id.toUpperCase()).user).toEqual({ ip_address: null });
  expect(stripMonitoringUrl("/a#b?c")).toBe("/a");
});

test("values lose secrets and what people wrote, but keep counts", () => {
  const child = { ok: 1 };
  const value = { requestedMaxTokens: 4096, "max-tokens": 1, apiKey: 5, Prompt: "hi", child };
  // The second reference to `child` is marked as circular although nothing loops, since the walk
  // remembers each object that it has met.
  expect(redactBindings({ ...value, again: child })).toEqual({
    requestedMaxTokens: 4096,
    "max-tokens": "[Redacted]",
    apiKey: "[Redacted]",
    Prompt: "[Redacted]",
    child,
    again: "[Circular]",
  });
  // Under the same key a string is hidden: the exception for counters holds for numbers only.
  expect(redactBindings({ requestedMaxTokens: "4096" })).toEqual({
    requestedMaxTokens: "[Redacted]",
  });
});

test("a call and its failure carry the same names", () => {
  const headers = clientCorrelationHeaders();
  expect(responseCorrelation(new Headers(headers))).toEqual({
    "request.id": headers["x-request-id"],
    "trace.id": headers.traceparent.split("-")[1],
  });
  // Both headers are spoilt, one by its length and one by its version prefix, and each is left out
  // without an error.
  const odd = new Headers({
    "x-request-id": "a".repeat(129),
    traceparent: headers.traceparent.replace("00-", "01-"),
  });
  expect(responseCorrelation(odd)).toEqual({});
});
