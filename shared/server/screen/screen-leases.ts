/** Who holds a computer's screen. A higher fence is a newer lease. */
export interface ScreenLease {
  ownerId: string;
  fence: number;
}

export function screenLeaseId(ownerId: string, fence: number): string {
  return `${ownerId}:${fence}`;
}

/** An owner's id may hold colons itself. Without a fence the whole text is the owner. */
export function parseScreenLeaseId(leaseId: string): ScreenLease {
  const [, ownerId, written] = /^(.+):([\d.e+-]*)$/is.exec(leaseId) ?? [];
  const fence = Number(written);
  if (ownerId !== undefined && Number.isInteger(fence) && fence >= 0) return { ownerId, fence };
  return { ownerId: leaseId, fence: 0 };
}

type LeaseId = string | null | undefined;

/** A newer fence takes over, whoever its owner is. */
export function canTakeScreenLease(current: LeaseId, requested: LeaseId): boolean {
  if (!requested) return false;
  if (!current || requested === current) return true;
  return parseScreenLeaseId(requested).fence > parseScreenLeaseId(current).fence;
}

/** A release that comes late must not end a newer lease. One without an id ends any. */
export function canReleaseScreenLease(current: LeaseId, releasing: LeaseId): boolean {
  if (!current || !releasing) return true;
  const [held, released] = [parseScreenLeaseId(current), parseScreenLeaseId(releasing)];
  return released.ownerId === held.ownerId && released.fence >= held.fence;
}
