import { z } from "zod";
import { UtcDateTime } from "../checks.ts";

/** Published images, a build on the server, or its source checkout in place. */
export const ServerUpdateStrategySchema = z.enum(["pull", "build", "checkout"]);
export type ServerUpdateStrategy = z.infer<typeof ServerUpdateStrategySchema>;

/** Through an updater service beside the server, through its own checkout, or not at all. */
export const ServerUpdateModeSchema = z.enum(["sidecar", "checkout", "unavailable"]);
export type ServerUpdateMode = z.infer<typeof ServerUpdateModeSchema>;

/** Containers with the updater service, containers without it, or a source checkout. */
export const ServerUpdateInstallKindSchema = z.enum(["sidecar", "compose", "source"]);
export type ServerUpdateInstallKind = z.infer<typeof ServerUpdateInstallKindSchema>;

const repoUrl = z.string().max(400);
const branch = z.string().max(200);

export const ServerUpdateSourceSchema = z.object({ repoUrl, branch, official: z.boolean() });
export type ServerUpdateSource = z.infer<typeof ServerUpdateSourceSchema>;

export const ServerUpdateStepSchema = z.object({
  id: z.string().max(40),
  label: z.string().max(200),
  ok: z.boolean(),
  /** Null for a step that runs no command. */
  exitCode: z.int().nullable(),
  /** 8,000 characters and the mark of a cut. */
  output: z.string().max(8001),
});
export type ServerUpdateStep = z.infer<typeof ServerUpdateStepSchema>;

export const ServerUpdateRunSchema = z.object({
  startedAt: UtcDateTime,
  /** Null while it runs. */
  finishedAt: UtcDateTime.nullable(),
  ok: z.boolean(),
  fromCommit: z.string().nullable(),
  toCommit: z.string().nullable(),
  fromTag: z.string().nullable(),
  toTag: z.string().nullable(),
  strategy: ServerUpdateStrategySchema.nullable(),
  repoUrl,
  branch,
  /** How the new code starts. */
  restart: z.enum(["recreated", "supervised", "manual", "not-required"]),
  restartAdvice: z.string(),
  error: z.string().nullable(),
  steps: z.array(ServerUpdateStepSchema),
});
export type ServerUpdateRun = z.infer<typeof ServerUpdateRunSchema>;

export const ServerUpdateStatusSchema = z.object({
  supported: z.boolean(),
  unsupportedReason: z.string().nullable(),
  installKind: ServerUpdateInstallKindSchema,
  /** What the owner can run by hand instead. */
  manualCommands: z.array(z.string()),
  mode: ServerUpdateModeSchema,
  strategy: ServerUpdateStrategySchema.nullable(),
  /** Why this strategy was chosen. */
  strategyNote: z.string().nullable(),
  version: z.string(),
  revision: z.string().nullable(),
  commit: z.string().nullable(),
  branch: z.string().nullable(),
  remoteUrl: z.string().nullable(),
  /** The checkout has local changes, in these files. */
  dirty: z.boolean(),
  dirtyPaths: z.array(z.string()),
  image: z.string().nullable(),
  imageTag: z.string().nullable(),
  previousImageTag: z.string().nullable(),
  canRollback: z.boolean(),
  source: ServerUpdateSourceSchema,
  officialRepoUrl: z.string(),
  restartSupervisor: z.enum(["systemd", "pm2", "declared", "none"]),
  restartAdvice: z.string(),
  running: z.boolean(),
  lastRun: ServerUpdateRunSchema.nullable(),
});
export type ServerUpdateStatus = z.infer<typeof ServerUpdateStatusSchema>;

export const ServerUpdateCheckSchema = z.object({
  status: z.enum(["unavailable", "dirty", "up-to-date", "available"]),
  /** Why nothing can be said. */
  reason: z.string().nullable(),
  /** The files with local changes. */
  changed: z.array(z.string()),
  commit: z.string().nullable(),
  targetCommit: z.string().nullable(),
  targetTag: z.string().nullable(),
  behindBy: z.int().min(0),
});
export type ServerUpdateCheck = z.infer<typeof ServerUpdateCheckSchema>;

/** Another repository or branch than the configured one. */
export const ServerUpdateRequestSchema = z.object({
  repoUrl: repoUrl.optional(),
  branch: branch.optional(),
});
export type ServerUpdateRequest = z.infer<typeof ServerUpdateRequestSchema>;
