/*
 * Pins down how failures are sorted and put into words: which ones count as network trouble, which
 * message a user may read, which field of a sign-in form is at fault, and whether and when to try
 * again. The small builders make errors with just the one property that a case turns on, so a
 * changed verdict points to that property.
 */
import { expect, test } from "vitest";
import { cpuTime } from "#tests/cpu-time.ts";
import {
  authErrorMessage,
  credentialIssue,
  isAbandonedRequest,
  isConnectionFailure,
  isNetworkFailure,
  isRetryableError,
  isServerUnreachable,
  parseRetryAfter,
  retryDelayMs,
  userErrorMessage,
} from "./failures.ts";

const named = (name: string) => Object.assign(new Error("Stopped"), { name });
const withCode = (code: string) => Object.assign(new Error("Broken"), { code });
const withStatus = (status: number) => Object.assign(new Error("Refused"), { status });

/**
 * Wraps the failure in `depth` outer errors, each the cause of the next; a depth of 0 gives it
 * back bare.
 */
function buried(failure: unknown, depth: number): unknown {
  return depth === 0 ? failure : new Error("Outer", { cause: buried(failure, depth - 1) });
}

// The text has to match as a whole, apart from case and outer blanks: "It failed to fetch" doesn't
// count. A code is found through three causes but not four, and a plain object with the right
// message is no network failure.
test.for([
  [new Error("  Failed to FETCH "), true],
  [new Error("It failed to fetch"), false],
  [new Error("The Internet connection appears to be offline."), true],
  [withCode("ECONNRESET"), true],
  [withCode("EPIPE"), false],
  [buried(withCode("ECONNRESET"), 3), true],
  [buried(withCode("ECONNRESET"), 4), false],
  [{ message: "failed to fetch" }, false],
])("%o is a network failure: %s", ([failure, expected]) => {
  expect(isNetworkFailure(failure)).toBe(expected);
});

const judge = (failure: unknown) => [
  isAbandonedRequest(failure),
  isConnectionFailure(failure),
  isServerUnreachable(failure),
];

test("a time-out means that the server is out of reach, a cancellation doesn't", () => {
  expect(judge(named("AbortError"))).toEqual([true, true, false]);
  expect(judge(named("TimeoutError"))).toEqual([true, true, true]);
  expect(judge(withStatus(503))).toEqual([false, false, true]);
  // The same status as above, but on a plain object instead of an error, so none of the three
  // applies.
  expect(judge({ status: 503 })).toEqual([false, false, false]);
});

// A sentence written for people passes unchanged and a 504 reads as offline. The others carry
// traces of code, such as a type name, JSON, a constant, a status or a stack line, or are empty,
// and get the fallback.
test.for([
  [new Error("Connect a model to start a run."), "Connect a model to start a run."],
  [withStatus(504), "offline"],
  ...[
    "TypeError: x",
    "Response body exceeds 16 bytes",
    '{"a":1}',
    "SESSION_CHANGED",
    "Server said (500)",
    "Request failed with status code 404",
    "undefined is not an object",
    "Invalid [body.email]",
    "at run (app.js:3:4)",
    "Input validation failed",
    "",
  ].map((message) => [new Error(message), "fallback"] as const),
] as const)("%o reads %j", ([failure, expected]) => {
  expect(userErrorMessage(failure, { offline: "offline", fallback: "fallback" })).toBe(expected);
});

test("a message of any length is judged at once", () => {
  const texts = { offline: "", fallback: "" };
  // A long run of digits is where a pattern that backtracks may take time out of all proportion to
  // the length.
  expect(cpuTime(() => userErrorMessage("1".repeat(200_000), texts))).toBeLessThan(1000);
});

test("sign-in forms learn which field to mend", () => {
  // Both fields are wrong, and the email is named first.
  expect(credentialIssue({ email: "a@b", password: "" })).toBe("email");
  expect(credentialIssue({ email: " a@b.c ", password: "" })).toBe("password");
  // A blank counts as a password, whereas blanks around an email are ignored.
  expect(credentialIssue({ email: "a@b.c", password: " " })).toBeNull();
  // A form without a password field isn't asked for one.
  expect(credentialIssue({ email: "a@b.c" })).toBeNull();

  const texts = { email: "email", password: "password", fallback: "fallback" };
  const refused = (message: string) =>
    authErrorMessage({ code: "VALIDATION_ERROR", message }, texts);
  expect(refused("[body.password] too short")).toBe("password");
  // The email goes first here as well, although the server lists it second.
  expect(refused("[body.password] short; [body.email] invalid")).toBe("email");
  expect(refused("[body.name] missing")).toBe("fallback");
  // Without the validation code the server's own message is shown.
  expect(authErrorMessage({ message: "Wrong password" }, texts)).toBe("Wrong password");
  expect(authErrorMessage(null, texts)).toBe("fallback");
});

test("only what may pass by itself is tried again", () => {
  // A failure that says nothing about itself gets another try.
  for (const failure of [undefined, new Error("Failed to fetch")]) {
    expect(isRetryableError(failure)).toBe(true);
  }
  for (const status of [200, 408, 429, 500, 503]) {
    expect(isRetryableError(withStatus(status))).toBe(true);
  }
  // These refuse the request itself, so sending it again unchanged is not worth a try.
  for (const status of [400, 401, 403, 404, 409, 422]) {
    expect(isRetryableError(withStatus(status))).toBe(false);
  }
});

test("a server's hint lengthens the wait, up to five minutes", () => {
  // A fixed clock makes the waits for the dates below exact.
  const now = Date.parse("2026-01-01T00:00:00Z");
  expect(parseRetryAfter("120", now)).toBe(120_000);
  // 1000 seconds would be 1,000,000 ms and is cut to 300,000.
  expect(parseRetryAfter("1000", now)).toBe(300_000);
  expect(parseRetryAfter(" 0 ", now)).toBe(0);
  expect(parseRetryAfter("Thu, 01 Jan 2026 00:01:00 GMT", now)).toBe(60_000);
  // A date that has passed means no wait, whereas an unreadable hint gives undefined, so the two
  // can be told apart.
  expect(parseRetryAfter("Wed, 31 Dec 2025 00:00:00 GMT", now)).toBe(0);
  expect(parseRetryAfter("soon", now)).toBeUndefined();
  expect(parseRetryAfter(null, now)).toBeUndefined();

  // A hint of 2000 ms can't shorten the caller's 5000.
  expect(retryDelayMs({ retryAfterMs: 2000 }, 5000)).toBe(5000);
  expect(retryDelayMs({ retryAfterMs: 60_000 }, 5000)).toBe(60_000);
  expect(retryDelayMs({ retryAfterMs: 900_000 }, 5000)).toBe(300_000);
  // The five minutes limit the hint only: a longer wait of the caller's own stays as it is.
  expect(retryDelayMs(new Error("No hint"), 400_000)).toBe(400_000);
});
