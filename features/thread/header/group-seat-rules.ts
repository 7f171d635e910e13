import type { GroupMember } from "#contract/bots/member.ts";

/** A place in the row of faces that stands for a group. */
export type GroupSeat =
  | { kind: "member"; member: GroupMember }
  /** Says that this is a group, where its members alone don't. */
  | { kind: "group" }
  | { kind: "more"; count: number };

export const GROUP_SEAT_SIZE = 28;
/** More members than this are counted in the last seat. */
export const GROUP_SEAT_LIMIT = 4;

export function groupSeats(members: readonly GroupMember[]): GroupSeat[] {
  const isFull = members.length > GROUP_SEAT_LIMIT;
  const shown = isFull ? members.slice(0, GROUP_SEAT_LIMIT - 1) : members;
  const seats = shown.map((member): GroupSeat => ({ kind: "member", member }));
  if (isFull) return [...seats, { kind: "more", count: members.length - shown.length }];
  return members.length < 2 ? [...seats, { kind: "group" }] : seats;
}

/** From the beginning of one seat to that of the next, which lies over it. */
export const groupSeatStep = (size = GROUP_SEAT_SIZE): number => 0.625 * size;

export const groupSeatsWidth = (count: number, size = GROUP_SEAT_SIZE): number =>
  count === 0 ? 0 : size + (count - 1) * groupSeatStep(size);

/** The ring that is cut out around a seat which lies over another. */
export const groupSeatGap = (size = GROUP_SEAT_SIZE): number => (2 * size) / 36;
