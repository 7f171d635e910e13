import { z } from "zod";
import { isValidTimeZone } from "./time-zone.ts";

/** For inputs only: an older phone may not know a zone that the server does. */
export const TimeZoneSchema = z.string().min(1).max(64).refine(isValidTimeZone, "Unknown timezone");
export type TimeZone = z.infer<typeof TimeZoneSchema>;
