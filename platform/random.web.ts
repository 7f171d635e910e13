import type { Random } from "./random.ts";

export type * from "./random.ts";

const bytes = (count: number) => crypto.getRandomValues(new Uint8Array(count));

export const random: Random = {
  // Browsers offer crypto.randomUUID() to secure pages alone, and a server at home may have no https.
  uuid() {
    const random = bytes(16);
    random[6] = (random[6]! & 0x0f) | 0x40;
    random[8] = (random[8]! & 0x3f) | 0x80;
    const hex = Array.from(random, (byte) => byte.toString(16).padStart(2, "0")).join("");
    return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
  },
  bytes,
};
