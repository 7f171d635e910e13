/*
 * Pins down which words a person sees for a failure. Messages written for people pass through,
 * while codes, statuses and the technical messages of a browser or bundler are turned into
 * sentences of the app. Sign-in answers, sign-ins that can't be stored and failed loads have
 * functions of their own. The texts are compared in English, except in the test that switches to
 * German.
 */
import { expect, onTestFinished, test } from "vitest";
import { resetI18n, setUiLocale } from "#i18n/locale.ts";
import { AiConsentBlocked } from "#shared/account/ai-consent.ts";
import { SIGN_IN_REFUSALS } from "#shared/account/sign-in-refusals.ts";
import {
  authErrorText,
  authResponseErrorText,
  errorText,
  sessionSaveErrorText,
} from "./error-text.ts";
import { computerBootErrorDetail, loadFailureKind } from "./load-failure.ts";

/**
 * Builds an error with extra fields such as code, status or name, as the functions under test look
 * at more than the message.
 */
const failure = (message: string, more = {}) => Object.assign(new Error(message), more);
const offline = "Could not reach the server";
const standard = "Something went wrong. Try again.";
const missing = "Part of the app could not be loaded. Check your connection or reload the page.";
const imageError = "This model cannot read images. Choose a model that supports images.";

// A known code outranks the status: the rejected voice key comes with 503 and still gets its own
// sentence, while a plain 503 reads as offline. Text is trimmed, and a bare string is accepted
// like an error.
test.each([
  [failure(` ${imageError} `), imageError],
  [
    failure("x", { code: "VOICE_KEY_REJECTED", status: 503 }),
    "Your voice provider key was rejected.",
  ],
  [{ code: "MCP_OAUTH_UNAVAILABLE" }, "This app can't be connected right now."],
  ["Names must be unique.", "Names must be unique."],
  [failure("No", { status: 503 }), offline],
  [failure("OUTBOX_STORAGE_UNAVAILABLE"), standard],
  [failure("Failed to execute 'atob' on 'Window': The string is not encoded."), standard],
  [new SyntaxError("Unexpected end of JSON input"), standard],
  [failure("Loading module http://… failed.", { name: "AsyncRequireError" }), missing],
  [failure("Chunk http://… did not finish registering its modules."), missing],
  [undefined, standard],
  [{}, standard],
])("%s is told as %j", (thrown, text) => {
  expect(errorText(thrown)).toBe(text);
});

// The third column says that the body wasn't valid JSON. A readable message from the server wins
// over the general text for 429, but the message of a validation error is replaced, since it names
// a field of the request.
test.each([
  [429, { message: "Wait a while." }, false, "Wait a while."],
  [429, {}, false, "Too many attempts. Try again in a few minutes."],
  [400, { code: "INVALID_OTP" }, false, "Invalid code"],
  [400, { code: "VALIDATION_ERROR", message: "[body.email] bad" }, false, "Enter a valid email"],
  [503, {}, false, offline],
  [500, null, true, "The server had a problem. Try again in a moment."],
  [401, {}, false, "Could not continue"],
])("a sign-in refused with %i and %j is told", (status, body, isInvalidJson, text) => {
  expect(authResponseErrorText(status, body, isInvalidJson)).toBe(text);
});

test("a sign-in that the device can't store is told in our own words alone", () => {
  // The wording of a browser whose storage is full, which would mean nothing to the person.
  const ofStorage =
    "Failed to execute 'setItem' on 'Storage': Setting the value exceeded the quota.";
  const texts = ["Could not continue", ofStorage].map((text) =>
    sessionSaveErrorText(failure(text)),
  );
  expect(texts).toEqual([
    "Could not continue",
    "Could not save your sign-in on this device. Try again.",
  ]);
});

test("what is known of a server's words is told in the language in use", async () => {
  // The language is shared state, so it is put back even if an expectation fails.
  onTestFinished(() => resetI18n());
  await setUiLocale("de");
  expect(errorText(new AiConsentBlocked())).toMatch(/^Prüfe die KI-Datenweitergabe/);
  // The leading space shows that the text is trimmed before its translation is looked up.
  expect(errorText(failure(" Could not reach this model server"))).toMatch(/^Dieser Modellserver/);
  // Sends each known refusal back as if the server had said it, so one without a translation would
  // show up in English below.
  const refusals = Object.values(SIGN_IN_REFUSALS).map((message) =>
    authResponseErrorText(400, { message }),
  );
  expect(refusals).toContain("Falsches Passwort");
  expect(refusals).not.toContainEqual(expect.stringMatching(/password|email/));
  // A sentence that isn't known stays as the server wrote it, even in German.
  expect(errorText("Names must be unique.")).toBe("Names must be unique.");
});

test("the longest password is named", () => {
  const text = authErrorText({ code: "PASSWORD_TOO_LONG" }, "");
  expect(text).toBe("Password must be 128 characters or fewer");
});

test("screens learn what kind of failure it was", () => {
  // 502 counts as offline because the server behind the gateway wasn't reached, while 500 is a
  // problem of the server itself.
  const kinds = [401, 502, 500, 404].map((status) => loadFailureKind(failure("No", { status })));
  expect(kinds).toEqual(["session", "offline", "server", "other"]);
  // Null means there is no detail worth showing: a timeout and a 500 say nothing about the
  // computer, whereas the 409 below brings a reason a person can act on.
  expect(computerBootErrorDetail(failure("Request timed out"))).toBeNull();
  expect(computerBootErrorDetail(failure("No", { status: 500 }))).toBeNull();
  expect(computerBootErrorDetail(failure("The disk is full.", { status: 409 }))).toBe(
    "The disk is full.",
  );
});
