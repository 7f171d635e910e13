import { isRecord } from "#contract/record.ts";
import { parseJsonObject } from "../text/json-object.ts";

/** A backup model that was tried and failed, or that could not be tried. */
export interface BackupFailure {
  provider: string;
  modelId: string;
  reason: string;
  status: "failed" | "skipped";
}

export interface ModelFallbackFailure {
  primaryError: string;
  backups: BackupFailure[];
}

/** The error of a run that neither its model nor any backup could complete. */
export function modelFallbackFailure(
  primaryError: string,
  backups: readonly BackupFailure[],
): string {
  return JSON.stringify({ modelFallbackVersion: 1, primaryError, backups });
}

function isBackupFailure(value: unknown): value is BackupFailure {
  if (!isRecord(value)) return false;
  const texts = [value.provider, value.modelId, value.reason];
  const isKnown = value.status === "failed" || value.status === "skipped";
  return isKnown && texts.every((text) => typeof text === "string");
}

export function parseModelFallbackFailure(text: string): ModelFallbackFailure | undefined {
  const failure = parseJsonObject(text.trim());
  if (failure?.modelFallbackVersion !== 1) return undefined;
  const { primaryError, backups } = failure;
  if (typeof primaryError !== "string" || !Array.isArray(backups)) return undefined;
  return backups.length > 0 && backups.every(isBackupFailure)
    ? { primaryError, backups }
    : undefined;
}
