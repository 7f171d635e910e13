import type { Random } from "./random.ts";

export type * from "./random.ts";

const bytes = (count: number) => crypto.getRandomValues(new Uint8Array(count));

export const random: Random = {
  // Browsers offer crypto.randomUUID() to secure pages alone, and a server at home may have no https.
  uuid() {
    const value = bytes(16);
    value[6] = (value[6]! & 0x0f) | 0x40;
    value[8] = (value[8]! & 0x3f) | 0x80;
    const hex = Array.from(value, (byte) => byte.toString(16).padStart(2, "0")).join("");
    return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
  },
  bytes,
};
