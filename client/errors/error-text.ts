/*
 * Turns failures of unknown shape into translated sentences for the interface. A general failure
 * passes a chain of narrow checks, and what none of them knows goes to the shared userErrorMessage
 * with a fallback. A refused sign-in takes another path: its code is looked up in a table first,
 * then the body's words are tried, with a text chosen by status as the fallback. The tables hold
 * English, which is translated at lookup.
 */
import { AI_CONSENT_REQUIRED } from "#contract/account/ai-disclosures.ts";
import { isVoiceAccountErrorCode } from "#contract/models/voice-errors.ts";
import { isRecord } from "#contract/record.ts";
import { isMcpOAuthErrorCode, type McpOAuthErrorCode } from "#contract/tools/mcp-oauth.ts";
import { t } from "#i18n/t.ts";
import { MAX_PASSWORD_LENGTH } from "#shared/account/account-rules.ts";
import { authErrorMessage, isUnreachableStatus, userErrorMessage } from "#shared/net/failures.ts";
import {
  MODEL_IMAGE_INPUT_ERROR,
  MODEL_IMAGE_INPUT_UNKNOWN,
} from "#shared/runs/run-error-texts.ts";
import { QUESTION_ANSWERED_ERROR } from "#shared/runs/send-errors.ts";
import { isMissingScript } from "./missing-script.ts";

/** The one way from a failure to the words that people read. Technical messages never get through. */
export function errorText(
  failure: unknown,
  fallback: string = t("Something went wrong. Try again."),
): string {
  if (failure instanceof SyntaxError) return fallback; // the words of a parser
  if (isMissingScript(failure)) {
    return t("Part of the app could not be loaded. Check your connection or reload the page.");
  }
  // The first three give undefined for what they don't recognise, and ?? moves on only then. They
  // come before userErrorMessage because it is the catch-all.
  return (
    knownErrorText(failure) ??
    voiceAccountErrorText(failure) ??
    mcpSignInErrorText(failure) ??
    inOwnLanguage(userErrorMessage(failure, { offline: t("Could not reach the server"), fallback }))
  );
}

/** Servers write in English, and what they say often is a text of the interface's own tables. */
const inOwnLanguage = (message: string) => t(message);

/** These failures have no codes, so they are known by their English text. */
const knownTexts = [
  MODEL_IMAGE_INPUT_ERROR,
  MODEL_IMAGE_INPUT_UNKNOWN,
  AI_CONSENT_REQUIRED,
  QUESTION_ANSWERED_ERROR,
];

function knownErrorText(failure: unknown): string | undefined {
  // Anything that is no record counts as the message itself, so a bare thrown string can match
  // too.
  const message = isRecord(failure) ? failure.message : failure;
  const text = typeof message === "string" ? message.trim() : "";
  return knownTexts.includes(text) ? t(text) : undefined;
}

export function voiceAccountErrorText(failure: unknown): string | undefined {
  const code = codeOf(failure);
  if (!isVoiceAccountErrorCode(code)) return undefined;
  // Each voice account code other than VOICE_OUT_OF_CREDIT reads as a rejected key, so a code
  // added to the contract would get that text as well.
  return code === "VOICE_OUT_OF_CREDIT"
    ? t("Your voice provider is out of credit.")
    : t("Your voice provider key was rejected.");
}

/**
 * The Record type makes the compiler demand a text here when the contract gains a code.
 */
const mcpSignInTexts: Record<McpOAuthErrorCode, string> = {
  MCP_OAUTH_SERVER_MISMATCH:
    "This server's authorization server changed. Set up its OAuth client again.",
  MCP_OAUTH_TOO_MANY_PENDING: "Too many sign-ins in progress. Try again later.",
  MCP_OAUTH_UNAVAILABLE: "This app can't be connected right now.",
};

function mcpSignInErrorText(failure: unknown): string | undefined {
  const code = codeOf(failure);
  return isMcpOAuthErrorCode(code) ? t(mcpSignInTexts[code]) : undefined;
}

const codeOf = (failure: unknown) => (isRecord(failure) ? failure.code : undefined);

/**
 * Keys are typed unknown so that codeOf's result can be looked up unchecked. authErrorText fills
 * in {max}.
 */
const textsByCode = new Map<unknown, string>([
  ["SSO_UNAVAILABLE", "SSO is temporarily unavailable. Try again."],
  ["account_not_linked", "Sign in to your existing account to link SSO"],
  ["REGISTRATION_CLOSED", "Registration is closed"],
  ["EMAIL_NOT_ALLOWED", "Email is not allowed to register"],
  ["INVITE_CODE_INVALID", "That invite code is not valid."],
  ["EMAIL_VERIFICATION_REQUIRED", "Email verification required"],
  ["unable_to_link_account", "Email verification required"],
  ["REAUTHENTICATION_REQUIRED", "Sign in again"],
  ["PASSWORD_AUTH_DISABLED", "Password sign-in is turned off on this server"],
  ["PASSWORD_TOO_LONG", "Password must be {max} characters or fewer"],
  ["EMAIL_DELETION_UNAVAILABLE", "Could not continue"],
  ["INVALID_OTP", "Invalid code"],
  ["OTP_EXPIRED", "Request a new code"],
  ["TOO_MANY_ATTEMPTS", "Request a new code"],
]);

export function credentialIssueText(issue: "email" | "password"): string {
  return issue === "email" ? t("Enter a valid email") : t("Enter a password");
}

/** For the body of a refused sign-in, or the code that a single sign-on came back with. */
export function authErrorText(body: unknown, fallback: string): string {
  const text = textsByCode.get(codeOf(body));
  if (text !== undefined) return t(text, { max: MAX_PASSWORD_LENGTH });
  const texts = {
    email: credentialIssueText("email"),
    password: credentialIssueText("password"),
    fallback,
  };
  return inOwnLanguage(authErrorMessage(body, texts));
}

/** What the server itself says comes before what its status means. */
export function authResponseErrorText(
  status: number,
  body: unknown,
  isInvalidJson = false,
  fallback: string = t("Could not continue"),
): string {
  const ownFallback = statusText(status, isInvalidJson) ?? fallback;
  // A blank text counts as none, hence || and not ??. With status 429, a body whose code is
  // INVALID_OTP still gives "Invalid code".
  return authErrorText(body, ownFallback).trim() || ownFallback;
}

/**
 * The order matters: a 5xx status that isUnreachableStatus accepts reads as unreachable, not as a
 * server problem. With undefined the caller's fallback stands.
 */
function statusText(status: number, isInvalidJson: boolean): string | undefined {
  if (status === 429) return t("Too many attempts. Try again in a few minutes.");
  if (isUnreachableStatus(status)) return t("Could not reach the server");
  if (status >= 500 || isInvalidJson) return t("The server had a problem. Try again in a moment.");
  return undefined;
}

/** The device's storage fails in its own words, which are for nobody's eyes. */
export function sessionSaveErrorText(failure: unknown): string {
  const hasSessionChanged = t("Could not continue");
  // Failures are told apart by their translated text, so this wording must stay equal to what
  // errorText gives for a changed session.
  return errorText(failure) === hasSessionChanged
    ? hasSessionChanged
    : t("Could not save your sign-in on this device. Try again.");
}
