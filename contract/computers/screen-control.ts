/*
 * Describes how control of a screen is armed, then granted or revoked by a sealed signal. The
 * objects are strict, so an unknown key is refused instead of silently dropped; otherwise a parsed
 * signal could differ from the one its seal was made over.
 */
import { z } from "zod";
import { HexDigest } from "./node-fields.ts";

export const ARMED_CONTROL_VERSION = 1;
/** An older signal counts for nothing. */
export const SCREEN_CONTROL_SIGNAL_MAX_AGE_MS = 60_000;
/**
 * 24 hours, which is 86,400,000 ms.
 */
export const SCREEN_CONTROL_MAX_GRANT_MS = 24 * 60 * 60 * 1000;

/**
 * The colon allows holders with a prefix, such as "user:1".
 */
export const ScreenControlHolderSchema = z.string().regex(/^[A-Za-z0-9_:-]{1,200}$/);
export type ScreenControlHolder = z.infer<typeof ScreenControlHolderSchema>;

/** Prepares a screen for its holder's control, which a signal then grants. */
export const ScreenArmRequestSchema = z.strictObject({
  interactive: z.literal(false),
  arm: z.literal(true),
  holder: ScreenControlHolderSchema,
});
export type ScreenArmRequest = z.infer<typeof ScreenArmRequestSchema>;

/**
 * `fence` may be 0, whereas both times must be at least 1.
 */
export const ScreenControlSignalSchema = z.strictObject({
  version: z.literal(1),
  routeId: z.uuid(),
  action: z.enum(["grant", "revoke"]),
  leaseId: z.string().regex(/^[A-Za-z0-9_-]{1,128}$/),
  fence: z.int().min(0),
  holder: ScreenControlHolderSchema,
  expiresAt: z.int().min(1),
  issuedAt: z.int().min(1),
});
export type ScreenControlSignal = z.infer<typeof ScreenControlSignalSchema>;

export const SealedScreenControlSchema = z.strictObject({
  signal: ScreenControlSignalSchema,
  /** The server's, over the signal. */
  seal: HexDigest,
});
export type SealedScreenControl = z.infer<typeof SealedScreenControlSchema>;
