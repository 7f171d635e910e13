import type { RunStatus } from "#contract/primitives.ts";
import { RUN_STATUS_TRANSITIONS } from "#shared/runs/run-status.ts";

const isRunStatus = (status: string): status is RunStatus =>
  Object.hasOwn(RUN_STATUS_TRANSITIONS, status);

/** A newer server may send a status that this client doesn't know. */
export const runStatusOf = (status: string | undefined): RunStatus | undefined =>
  status && isRunStatus(status) ? status : undefined;
