import { later, Nothing } from "#ui/frame/later.tsx";

/** Only groups have seats, which bring a drawing library along. */
export const GroupSeats = later(
  async () => (await import("./group-seats.tsx")).GroupSeats,
  Nothing,
);
