import type { ComposerSendPlan } from "#shared/composer/send-plan.ts";

/** The most messages that may wait, over all chats. */
export const OUTBOX_MAX_ENTRIES = 20;

export interface UnsentAttachment {
  readonly id: string;
  readonly name: string;
  readonly mimeType: string;
  /** Empty in the outbox, which keeps the bytes in files. */
  readonly contentBase64: string;
  /** Images only. */
  readonly previewUri?: string;
  /** Until it is read, when it has neither type nor content. Ends with what keeps it from going along. */
  readonly reading?: Promise<UnsentAttachment | string>;
  /** Among the message's files before one was left out. Its bytes and its upload go by this number. */
  readonly place?: number | undefined;
}

/** What the thread screen hands over. */
export interface UnsentSendPayload {
  /** The group or else the bot in whose chat the message was written, and where its bubble shows. */
  readonly originThreadKey: string;
  readonly displayText: string;
  readonly replyPreview?: string | null;
  readonly initialBotTarget?: string;
  readonly botTarget?: string;
  /** Wins over a bot. */
  readonly groupTarget?: string;
  /** The message names another group, to which it goes instead. */
  readonly reroutedToGroup: boolean;
  readonly plan: ComposerSendPlan;
  readonly attachments: readonly UnsentAttachment[];
  readonly replyTargetId?: string;
  readonly replyQuote?: string | null;
}

/** Whose outbox it is. */
export interface UnsentSendScope {
  readonly apiBase: string;
  readonly spaceId: string | null;
  readonly userId: string;
  readonly cacheSession: string;
  readonly generation: number;
}

/** "refused" is for good; "failed" waits for the person, "queued" for the server. */
export type UnsentSendState = "queued" | "pending" | "failed" | "refused";

type ImageHandling = "confirm" | "file";

/** One message on its way. A change makes a new record, so that views notice it. */
export interface UnsentSend extends UnsentSendScope {
  readonly payload: UnsentSendPayload;
  /** Goes with every request of the message: the server knows a repeated one by it. */
  readonly clientNonce: string;
  /** What has been uploaded, by the attachment's own id. Filled while the message is delivered. */
  readonly artifactIds: Map<string, string>;
  /** "confirm" when absent: the server asks before a model that can't see gets images as files. */
  readonly imageHandling?: ImageHandling;
  readonly state: UnsentSendState;
  readonly session: number;
  /** The server has accepted the message and numbered it so. */
  readonly acceptedSeq?: number;
  /** For people. */
  readonly error?: string;
  readonly imageConfirmation?: boolean;
  /** Its files that can't go along, each with the reason. The person decides whether it goes without. */
  readonly missing?: readonly string[];
}

/** The end of the app would take its files away. */
export const holdsFiles = ({ payload }: UnsentSend): boolean =>
  payload.attachments.some(
    ({ reading, contentBase64 }) => reading !== undefined || contentBase64 !== "",
  );

interface EntryRequestOptions {
  timeoutMs?: number;
}

type EntryProcedure = "routines/testRun" | "artifacts/create" | "threads/send";

/** The answers are checked where they arrive: what is no answer must not count as delivered. */
export type EntryRequest = (
  procedure: EntryProcedure,
  input: object,
  options?: EntryRequestOptions,
) => Promise<unknown>;

export interface OutboxDisk {
  /** Moves the attachments into files, and gives the entry as it is then. False without room. */
  admit(entry: UnsentSend): UnsentSend | boolean;
  save(entries: readonly UnsentSend[]): void;
  /** Resolves when the list as last saved, and this message with it, would survive the end of the app. */
  settle?(entry?: UnsentSend): Promise<void>;
  /** Comes before `load`, for a disk that can't be read at once. */
  prepareLoad?(): Promise<void>;
  load(session: number, scope: UnsentSendScope): UnsentSend[];
  /** The attachments, with the content of those that still have to be uploaded. Or `FilesLost`. */
  hydrate(entry: UnsentSend): Promise<readonly UnsentAttachment[] | void>;
  forget(entry: UnsentSend): void;
  clear(): void;
}

export const OUTBOX_STORAGE_UNAVAILABLE = "OUTBOX_STORAGE_UNAVAILABLE";

/** The device can't store the message. */
export const isOutboxStorageFailure = (failure: unknown): boolean =>
  failure instanceof Error && failure.message === OUTBOX_STORAGE_UNAVAILABLE;

export const ATTACHMENT_UNAVAILABLE = "ATTACHMENT_UNAVAILABLE";

/** They were stored, and aren't there any more. */
export class FilesLost extends Error {
  readonly files: readonly UnsentAttachment[];

  constructor(files: readonly UnsentAttachment[]) {
    super(ATTACHMENT_UNAVAILABLE);
    this.files = files;
  }
}

/** What the outbox needs of the rest of the client. */
export interface UnsentSendsAdapter {
  request(
    procedure: EntryProcedure,
    input: object,
    options: EntryRequestOptions | undefined,
    spaceId: string | null,
  ): Promise<unknown>;
  serverReachable(): boolean;
  scope(): UnsentSendScope | undefined;
  disk: OutboxDisk;
  errorText(failure: unknown): string;
  notDelivered(entry: UnsentSend, failure?: unknown): void;
}
