import type { COMPUTER_RATE_LIMIT_ERROR, RunErrorKind } from "#contract/messages/runs.ts";
import { stuckWorkStatusMessages } from "./stuck-work.ts";

// The server stores these as the error of a run; each is also the key of its translation.

export const MODEL_IMAGE_INPUT_ERROR =
  "This model cannot read images. Choose a model that supports images.";
export const MODEL_IMAGE_INPUT_UNKNOWN = "Image input is not configured for this model.";
export const MISSING_TOOL_FINAL_RESPONSE_ERROR =
  "The tools finished, but the model did not write a final answer. Rephrase the request and try again.";
export const APPROVED_ACTION_NOT_RUN_ERROR =
  "The model did not run the approved action. Try again.";
export const MISSING_MODEL_RUN_ERROR = "Connect a model in Settings before running bots.";
export const APPROVAL_PAUSE_FAILED_ERROR =
  "Could not pause this run for approval; try sending again.";
export const PROTECTED_INPUT_PAUSE_FAILED_ERROR =
  "Could not pause this run for protected input; try sending again.";
export const MODEL_CREDENTIAL_MISSING_ERROR = "Connect that model provider again.";
export const MODEL_OUTPUT_CUT_ERROR = "The model hit its output limit before finishing its reply.";
export const MODEL_CONTEXT_TOO_SMALL_ERROR =
  "This model's context window is too small. Choose another model.";
export const MODEL_REQUEST_LIMIT_ERROR =
  "This connection's request limit is too small. Choose another model.";
export const MODEL_OUTPUT_LIMIT_ERROR = "The model hit its output limit before writing a response.";
export const PLATFORM_MODEL_DISABLED_ERROR = "Platform model is disabled";
export const PLATFORM_MODEL_UNAVAILABLE_ERROR = "Platform model is unavailable";

// Only the type is imported: the contract's file would load the schema library with it.
const computerRateLimitError: typeof COMPUTER_RATE_LIMIT_ERROR =
  "Too many computer requests. Try again later.";

/** What kind of failure it was, and what helps: another model, or mending the connection. */
export interface RunErrorHelp {
  kind?: RunErrorKind;
  recovery?: "model" | "connection";
}

/** The texts that are shown as they are. */
export const fixedRunErrors: ReadonlyMap<string, RunErrorHelp> = new Map([
  [MODEL_IMAGE_INPUT_ERROR, { kind: "model", recovery: "model" }],
  [MODEL_IMAGE_INPUT_UNKNOWN, { kind: "model", recovery: "model" }],
  [MISSING_TOOL_FINAL_RESPONSE_ERROR, { kind: "output" }],
  [APPROVED_ACTION_NOT_RUN_ERROR, { kind: "output" }],
  [MISSING_MODEL_RUN_ERROR, { recovery: "connection" }],
  [APPROVAL_PAUSE_FAILED_ERROR, {}],
  [PROTECTED_INPUT_PAUSE_FAILED_ERROR, {}],
  [MODEL_CREDENTIAL_MISSING_ERROR, {}],
  [computerRateLimitError, {}],
  ...stuckWorkStatusMessages().map((text): [string, RunErrorHelp] => [text, {}]),
  [MODEL_OUTPUT_CUT_ERROR, { kind: "output", recovery: "model" }],
  [MODEL_CONTEXT_TOO_SMALL_ERROR, { kind: "context", recovery: "model" }],
  [MODEL_REQUEST_LIMIT_ERROR, { kind: "context", recovery: "model" }],
] satisfies [string, RunErrorHelp][]);
