import { z } from "zod";

/** Some date formatters take offsets such as "+05:00" for zones; here they never are. */
export function isValidTimeZone(name: string): boolean {
  if (/^[+-]/.test(name)) return false;
  try {
    return Boolean(new Intl.DateTimeFormat("en", { timeZone: name }));
  } catch {
    return false;
  }
}

/** For inputs only: an older phone may not know a zone that the server does. */
export const TimeZoneSchema = z.string().min(1).max(64).refine(isValidTimeZone, "Unknown timezone");
export type TimeZone = z.infer<typeof TimeZoneSchema>;
