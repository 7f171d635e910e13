import { z } from "zod";

/** By this reply a client knows that an address is one of this service's servers. */
export const HealthSchema = z.object({ ok: z.literal(true), version: z.string() });
export type Health = z.infer<typeof HealthSchema>;
