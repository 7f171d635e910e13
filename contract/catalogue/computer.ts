/*
 * Declares the calls around a bot's computer, most of them addressed by the bot. Control starts
 * with takeover, which returns a lease and its expiry, and ends with release. Files are read as
 * text or downloaded as base64. Interrupted work and update notices are addressed by their own id
 * instead.
 */
import { oc } from "@orpc/contract";
import { z } from "zod";
import {
  ArmedScreenSchema,
  ComputerReleaseReasonSchema,
  ComputerStatusSchema,
  ComputerTakeoverGrantSchema,
  ComputerUpdateSchema,
  ScreenConnectionSchema,
} from "../computers/computer.ts";
import { ComputerCommandSchema } from "../messages/computer-commands.ts";
import { Id } from "../primitives.ts";
import { BotTargetInput, Ok } from "./targets.ts";

/**
 * The grant is widened with the lease's id and end, so the client learns from the same reply how
 * long its control lasts.
 */
const TakenOver = ComputerTakeoverGrantSchema.extend({ leaseId: Id, expiresAt: z.string() });

/**
 * The screen is optional, so a client must cope with a bare acknowledgement after release.
 */
const Released = Ok.extend({
  screen: z.object({ url: z.string(), connection: ScreenConnectionSchema }).optional(),
});

/**
 * The payload may be any JSON object whatever the kind is. Its shape is not checked here, so the
 * receiver has to check it for each kind.
 */
const UserInput = BotTargetInput.extend({
  kind: z.enum(["key", "pointer", "clipboard", "scroll"]),
  payload: z.record(z.string(), z.json()),
});

const FileEntry = z.object({
  path: z.string(),
  kind: z.enum(["file", "dir"]),
  size: z.number(),
});

/**
 * A null url is a valid answer and differs from a failed call. The request's arm flag accepts only
 * true; a client that doesn't want it leaves it out, since false is refused.
 */
const ScreenAddress = z.object({
  url: z.string().nullable(),
  connection: ScreenConnectionSchema.optional(),
  armed: ArmedScreenSchema.optional(),
});

/** A bot's remote computer: its state, the user's control of it, its screen and its files. */
export const computer = {
  status: oc.input(BotTargetInput).output(ComputerStatusSchema),
  boot: oc.input(BotTargetInput).output(ComputerStatusSchema),
  stop: oc.input(BotTargetInput).output(ComputerStatusSchema),
  recover: oc.input(BotTargetInput).output(ComputerUpdateSchema),
  reset: oc.input(BotTargetInput).output(ComputerStatusSchema),
  update: oc.input(BotTargetInput).output(ComputerUpdateSchema),
  updates: oc.output(z.array(ComputerUpdateSchema)),
  releaseInterrupted: oc.input(z.object({ id: Id, workersStopped: z.literal(true) })).output(Ok),
  dismissUpdate: oc.input(z.object({ id: Id })).output(Ok),
  takeover: oc.input(BotTargetInput).output(TakenOver),
  release: oc
    .input(BotTargetInput.extend({ reason: ComputerReleaseReasonSchema.optional() }))
    .output(Released),
  input: oc.input(UserInput).output(Ok),
  files: oc
    .input(BotTargetInput.extend({ path: z.string().default("/") }))
    .output(z.array(FileEntry)),
  readFile: oc
    .input(BotTargetInput.extend({ path: z.string() }))
    .output(z.object({ path: z.string(), content: z.string() })),
  downloadFile: oc
    .input(BotTargetInput.extend({ path: z.string().min(1) }))
    .output(z.object({ path: z.string(), contentBase64: z.string() })),
  uploadFile: oc
    .input(BotTargetInput.extend({ path: z.string().min(1), contentBase64: z.string() }))
    .output(Ok),
  terminalUrl: oc.input(BotTargetInput).output(z.object({ url: z.string().nullable() })),
  commands: oc
    .input(BotTargetInput)
    .output(z.array(ComputerCommandSchema.extend({ createdAt: z.string() }))),
  screenUrl: oc
    .input(BotTargetInput.extend({ arm: z.literal(true).optional() }))
    .output(ScreenAddress),
  heartbeat: oc.input(BotTargetInput).output(Ok),
};
