const MIB = 1024 * 1024;

export const AGENT_IMPORT_ARCHIVE_LIMITS = {
  archiveBytes: 256 * MIB,
  /** Records of a zip's directory, or headers of a tar. */
  entries: 50_000,
  /** The largest member that can be read. */
  fileBytes: MIB,
  /** All that one reader hands out. */
  readBytes: 8 * MIB,
  /** The members that stay in memory while a tar is listed. */
  retainedBytes: 64 * MIB,
  inflatedBytes: 512 * MIB,
  /** Of inflated to compressed bytes. */
  ratio: 200,
};
export type ArchiveLimits = Readonly<typeof AGENT_IMPORT_ARCHIVE_LIMITS>;

/** Small archives are exempt, since the padding of a tar alone compresses that well. */
export function exceedsRatio(inflated: number, compressed: number, limits: ArchiveLimits): boolean {
  return inflated > MIB && inflated > compressed * limits.ratio;
}

/** Its message never quotes the upload. */
export class AgentImportArchiveError extends Error {
  override readonly name = "AgentImportArchiveError";
  readonly reason: "unreadable" | "too_large";

  constructor(reason: "unreadable" | "too_large") {
    super(reason === "too_large" ? "The backup is too large." : "The backup could not be read.");
    this.reason = reason;
  }
}

export const unreadable = () => new AgentImportArchiveError("unreadable");
export const tooLarge = () => new AgentImportArchiveError("too_large");
