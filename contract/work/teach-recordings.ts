import { z } from "zod";

/** What the user did on the bot's computer while they showed it a task. */
export const TeachRecordingEventSchema = z.object({
  at: z.string(),
  kind: z.enum(["pointer", "key", "clipboard", "snapshot", "scroll"]),
  x: z.number().optional(),
  y: z.number().optional(),
  button: z.string().optional(),
  /** What the pointer did, or the direction of a scroll. */
  type: z.string().optional(),
  key: z.string().optional(),
  /** The text of the clipboard, or the number of steps of a scroll. */
  text: z.string().optional(),
  summary: z.string().optional(),
  /** Secret input: `key` and `text` are dropped before the event is stored. */
  sensitive: z.boolean().optional(),
});
export type TeachRecordingEvent = z.infer<typeof TeachRecordingEventSchema>;

export const TeachSnapshotSchema = z.object({
  at: z.string(),
  summary: z.string(),
  hash: z.string().optional(),
});
export type TeachSnapshot = z.infer<typeof TeachSnapshotSchema>;

export const TeachRecordingSchema = z.object({
  events: z.array(TeachRecordingEventSchema),
  snapshots: z.array(TeachSnapshotSchema),
  /** The user's hold on the bot's computer while they showed the task. */
  controlLeaseId: z.string().optional(),
});
export type TeachRecording = z.infer<typeof TeachRecordingSchema>;
