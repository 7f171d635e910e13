import { z } from "zod";

/** Named after the built-in tools that do the same. */
export const ComputerCommandKind = z.enum([
  "shell",
  "write_file",
  "attach_file",
  "open_path",
  "launch_app",
]);
export type ComputerCommandKind = z.infer<typeof ComputerCommandKind>;

/** The most output that one report of a command carries. */
export const COMPUTER_COMMAND_OUTPUT_MAX_CHARS = 16_000;

/** A command on a bot's computer, reported while it runs and again when it is done. */
export const ComputerCommandSchema = z.object({
  executionId: z.string(),
  kind: ComputerCommandKind,
  command: z.string(),
  cwd: z.string(),
  status: z.enum(["running", "done"]),
  exitCode: z.int().nullable(),
  output: z.string(),
  bytes: z.int().min(0).optional(),
});
export type ComputerCommand = z.infer<typeof ComputerCommandSchema>;

/** The latest report of each command, in the order in which the commands began. */
export function foldComputerCommands<Command extends ComputerCommand>(
  reports: readonly Command[],
): Command[] {
  const latest = new Map<string, Command>();
  for (const report of reports) {
    const overtaken =
      report.status === "running" && latest.get(report.executionId)?.status === "done";
    if (!overtaken) latest.set(report.executionId, report);
  }
  return [...latest.values()];
}
