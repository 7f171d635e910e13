/** Keeps the message that the reader jumped to just below the top of the page. */
export class ThreadJumpAnchor {
  private targetId: string | null = null;
  private layoutY: number | null = null;

  begin(targetId: string | null): void {
    this.targetId = targetId;
    this.layoutY = null;
  }

  release(): void {
    this.begin(null);
  }

  holds(): boolean {
    return this.targetId !== null;
  }

  /** Takes a row's place in the page, and returns where to scroll if it is the target's. */
  onMessageLayout(
    messageId: string,
    y: number,
    index: number,
    clearance: number,
  ): number | undefined {
    if (messageId !== this.targetId) return undefined;
    const isPlaced = y > 0 || index === 0; // rows report 0 before they have a place
    if (isPlaced) this.layoutY = y;
    return this.align(clearance);
  }

  /** Newer pages wait until the target stands in its place. */
  blocksPaging(isTargetInWindow: boolean, clearance: number): boolean {
    return this.holds() && isTargetInWindow && this.align(clearance) === undefined;
  }

  align(clearance: number): number | undefined {
    if (this.targetId === null || this.layoutY === null) return undefined;
    return Math.max(0, this.layoutY - clearance);
  }
}
