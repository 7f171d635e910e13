/*
 * Describes a routine's change trigger and the result of its last check. The kind decides which
 * field is required: paths for files, a command for a command, a tool for a tool. These rules are
 * refinements on one flat object, so each reports its issue at the field concerned.
 */
import { z } from "zod";

/**
 * Adding a kind here makes the schema accept it, but what it requires needs a refinement of its
 * own.
 */
export const ROUTINE_WATCH_KINDS = ["files", "command", "tool"] as const;
/**
 * Applies when everyMinutes is left out; it has to stay between the minimum below and 1440, which
 * is one day.
 */
export const ROUTINE_WATCH_DEFAULT_MINUTES = 15;
export const ROUTINE_WATCH_MIN_MINUTES = 5;

/** Looks at its own interval whether something changed, and runs the routine when it did. */
export const RoutineWatchSchema = z
  .object({
    kind: z.enum(ROUTINE_WATCH_KINDS),
    paths: z.array(z.string().trim().min(1).max(500)).min(1).max(20).optional(),
    command: z.string().trim().min(1).max(2000).optional(),
    tool: z.string().trim().min(1).max(200).optional(),
    args: z.record(z.string(), z.json()).optional(),
    /** The fields of the result that count. */
    track: z.array(z.string().trim().min(1).max(100)).min(1).max(5).optional(),
    everyMinutes: z
      .int()
      .min(ROUTINE_WATCH_MIN_MINUTES)
      .max(1440)
      .default(ROUTINE_WATCH_DEFAULT_MINUTES),
    loud: z.boolean().default(false),
  })
  .refine(({ kind, paths }) => kind !== "files" || Boolean(paths?.[0]), {
    path: ["paths"],
    message: "Add a file or folder to watch",
  })
  .refine(({ kind, command }) => kind !== "command" || Boolean(command), {
    path: ["command"],
    message: "Add a command to run",
  })
  .refine(({ kind, track }) => kind !== "files" || !track, {
    path: ["track"],
    message: "Tracked fields apply to a command or tool",
  })
  .refine(({ kind, tool }) => kind !== "tool" || Boolean(tool), {
    path: ["tool"],
    message: "Pick a tool to check",
  });
export type RoutineWatch = z.infer<typeof RoutineWatchSchema>;

/**
 * "baseline" is kept apart from "unchanged", so a reader can tell the two outcomes from each
 * other.
 */
export const ROUTINE_WATCH_OUTCOMES = ["baseline", "unchanged", "changed", "failed"] as const;

/** What the last look gave. */
export const RoutineWatchStateSchema = z.object({
  checkedAt: z.string(),
  outcome: z.enum(ROUTINE_WATCH_OUTCOMES),
  fingerprint: z.string().nullable(),
  entries: z.record(z.string(), z.string()).optional(),
  detail: z.string().nullable(),
});
export type RoutineWatchState = z.infer<typeof RoutineWatchStateSchema>;
