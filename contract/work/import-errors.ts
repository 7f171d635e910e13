/*
 * Holds the known reasons for a refused import and picks one out of an error of unknown shape.
 * Both the type and the lookup derive from the one list, so a reason added there reaches both.
 */
import { isRecord } from "../record.ts";

/** Why a server refuses a step of an import; the failure's data names it. */
export const AGENT_IMPORT_ERROR_REASONS = [
  "selection_mismatch",
  "cannot_run_here",
  "model_needs_key",
  "instructions_too_long",
  "import_reused",
  "first_bot_new_only",
  "name_required",
  "first_bot_exists",
  "instructions_changed",
  "name_just_taken",
  "not_imported",
  "import_changed",
  "key_rejected",
  "key_unverified",
  "key_check_failed",
] as const;
export type AgentImportErrorReason = (typeof AGENT_IMPORT_ERROR_REASONS)[number];

export function agentImportErrorReason(error: unknown): AgentImportErrorReason | undefined {
  const data = isRecord(error) ? error.data : undefined;
  const reason = isRecord(data) ? data.reason : undefined;
  // Returns the list's own entry, which gives the narrow type without a cast; an unlisted reason
  // such as "other" yields undefined.
  return AGENT_IMPORT_ERROR_REASONS.find((known) => known === reason);
}
