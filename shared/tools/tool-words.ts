/**
 * Holds the vocabulary that maps the words of tool names to a small set of verbs and objects. The
 * tables list the words under each meaning, byWord turns them round into maps from word to
 * meaning, and lookUp reads those maps with allowance for plurals. Fillers and prepositions are
 * plain sets, matched exactly.
 */
export type ToolVerb =
  | "fetch"
  | "list"
  | "search"
  | "send"
  | "reply"
  | "create"
  | "update"
  | "delete"
  | "move"
  | "upload"
  | "download"
  | "archive";

/**
 * A new object also needs a row in TOOL_OBJECTS, as the compiler doesn't ask for one.
 */
export type ToolObject =
  | "email"
  | "message"
  | "thread"
  | "draft"
  | "label"
  | "attachment"
  | "contact"
  | "event"
  | "calendar"
  | "file"
  | "folder"
  | "document"
  | "sheet"
  | "row"
  | "page"
  | "database"
  | "task"
  | "issue"
  | "pull_request"
  | "repository"
  | "channel"
  | "user"
  | "comment"
  | "meeting";

type Words<Meaning extends string> = readonly (readonly [Meaning, readonly string[]])[];

/**
 * Should a word stand under two meanings, the later row wins.
 */
function byWord<Meaning extends string>(words: Words<Meaning>): ReadonlyMap<string, Meaning> {
  const entries = words.flatMap(([meaning, names]) =>
    names.map((name) => [name, meaning] as const),
  );
  return new Map(entries);
}

/**
 * The words must be in capitals, because lookups don't change case.
 */
export const TOOL_VERBS = byWord<ToolVerb>([
  ["fetch", ["FETCH", "GET", "READ"]],
  ["list", ["LIST"]],
  ["search", ["SEARCH", "FIND", "QUERY"]],
  ["send", ["SEND"]],
  ["reply", ["REPLY"]],
  ["create", ["CREATE", "ADD", "INSERT"]],
  ["update", ["UPDATE", "EDIT", "MODIFY", "PATCH"]],
  ["delete", ["DELETE", "REMOVE", "TRASH"]],
  ["move", ["MOVE"]],
  ["upload", ["UPLOAD"]],
  ["download", ["DOWNLOAD"]],
  ["archive", ["ARCHIVE"]],
]);

/**
 * PULL_REQUEST is the only entry of two words; it is found by joining neighbouring words with an
 * underscore.
 */
export const TOOL_OBJECTS = byWord<ToolObject>([
  ["email", ["EMAIL"]],
  ["message", ["MESSAGE"]],
  ["thread", ["THREAD"]],
  ["draft", ["DRAFT"]],
  ["label", ["LABEL"]],
  ["attachment", ["ATTACHMENT"]],
  ["contact", ["CONTACT"]],
  ["event", ["EVENT"]],
  ["calendar", ["CALENDAR"]],
  ["file", ["FILE"]],
  ["folder", ["FOLDER"]],
  ["document", ["DOC", "DOCUMENT"]],
  ["sheet", ["SHEET", "SPREADSHEET"]],
  ["row", ["ROW"]],
  ["page", ["PAGE"]],
  ["database", ["DATABASE"]],
  ["task", ["TASK"]],
  ["issue", ["ISSUE"]],
  ["pull_request", ["PULL_REQUEST"]],
  ["repository", ["REPO", "REPOSITORY"]],
  ["channel", ["CHANNEL"]],
  ["user", ["USER"]],
  ["comment", ["COMMENT"]],
  ["meeting", ["MEETING"]],
]);

/**
 * These may stand between verb and object, as in LIST_ALL_FILES, without counting as unknown
 * words.
 */
export const TOOL_FILLER_WORDS = new Set(["A", "AN", "THE", "ALL", "NEW", "MY", "SINGLE"]);

const prepositions = ["TO", "FROM", "IN", "INTO", "ON", "BY", "FOR", "WITH", "OF", "AT"];
export const TOOL_PREPOSITIONS = new Set(prepositions);

/** Finds a word also in its plural. */
export function lookUp<Meaning>(
  words: ReadonlyMap<string, Meaning>,
  word: string,
): Meaning | undefined {
  // The exact word goes first, then ever longer endings: ISSUES needs only its S removed, SEARCHES
  // its ES, and REPOSITORIES becomes REPOSITORY in the last step. A word without the ending is
  // merely looked up again.
  return (
    words.get(word) ??
    words.get(word.replace(/S$/, "")) ??
    words.get(word.replace(/ES$/, "")) ??
    words.get(word.replace(/IES$/, "Y"))
  );
}
