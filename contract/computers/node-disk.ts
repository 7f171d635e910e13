export const MAX_NODE_DISK_MIB = 2_147_483_647;

/**
 * A node that runs out of disk is guarded until it has clearly more again, so that the guard doesn't
 * flutter. Of each pair the larger counts: a fixed size, or a share of the disk.
 */
export const DISK_GUARD_ENTER_MIB = 2048;
export const DISK_GUARD_ENTER_PERCENT = 3;
export const DISK_GUARD_RECOVER_MIB = 3072;
export const DISK_GUARD_RECOVER_PERCENT = 5;

export interface NodeDisk {
  diskTotalMib: number;
  diskAvailableMib: number;
}

type ReportedDisk = { [Field in keyof NodeDisk]?: number | null };

/** Whether the node has reported a disk, and a possible one. */
export function hasNodeDisk<Node extends ReportedDisk>(node: Node): node is Node & NodeDisk {
  const { diskTotalMib, diskAvailableMib } = node;
  return isWhole(diskTotalMib, 1, MAX_NODE_DISK_MIB) && isWhole(diskAvailableMib, 0, diskTotalMib);
}

const isWhole = (size: number | null | undefined, least: number, most: number): size is number =>
  size != null && Number.isInteger(size) && size >= least && size <= most;

export function nextDiskGuard(isOn: boolean, { diskTotalMib, diskAvailableMib }: NodeDisk) {
  const threshold = isOn
    ? Math.max(DISK_GUARD_RECOVER_MIB, (diskTotalMib * DISK_GUARD_RECOVER_PERCENT) / 100)
    : Math.max(DISK_GUARD_ENTER_MIB, (diskTotalMib * DISK_GUARD_ENTER_PERCENT) / 100);
  return diskAvailableMib < threshold;
}

/** Computers rarely fill what they reserve: a node may promise more storage than it has. */
export function sellableStorageMib(storageMib: number, oversellPercent: number): number {
  return Math.trunc((storageMib * oversellPercent) / 100);
}
