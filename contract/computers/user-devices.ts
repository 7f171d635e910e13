/*
 * Holds the API paths for the user's devices and the shapes for pairing one and for listing them
 * with their connection state.
 */
import { z } from "zod";

/** The user's own desktop computers, on which bots may run commands. */

export const USER_DEVICE_PATH = "/api/devices";
export const USER_DEVICE_PAIR_PATH = "/api/devices/pair";
export const USER_DEVICE_CONNECT_PATH = "/api/devices/connect";

/**
 * The platforms are spelled as Node.js reports them in `process.platform`.
 */
export const userDevicePairRequest = z.object({
  name: z.string().min(1).max(128),
  platform: z.enum(["darwin", "win32", "linux"]),
});
export type UserDevicePairRequest = z.infer<typeof userDevicePairRequest>;

export const userDeviceListSchema = z.object({
  devices: z.array(z.object({ deviceId: z.string(), name: z.string(), connected: z.boolean() })),
});
export type UserDeviceList = z.infer<typeof userDeviceListSchema>;
