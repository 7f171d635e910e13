/*
 * Works out from the words of a tool's name which verb it performs on which object. toolWords cuts
 * the name into capitals, and parseAction finds the first verb, then looks for an object after it
 * and, failing that, before it. No action results unless both are found, so callers never get half
 * of one.
 */
import {
  lookUp,
  TOOL_FILLER_WORDS,
  TOOL_OBJECTS,
  TOOL_PREPOSITIONS,
  TOOL_VERBS,
  type ToolObject,
  type ToolVerb,
} from "./tool-words.ts";

export interface ToolAction {
  verb: ToolVerb;
  object: ToolObject;
}

/** The words of a tool's name in capitals, whether it is written like_this or likeThis. */
export function toolWords(text: string): string[] {
  // The underscore put before a capital splits "createIssue" into CREATE and ISSUE, while a run of
  // capitals as in "getURL" stays together.
  return text
    .replace(/([a-z0-9])([A-Z])/g, "$1_$2")
    .split(/[^A-Za-z0-9]+/)
    .filter((word) => word !== "")
    .map((word) => word.toUpperCase());
}

function pairedObject(first: string | undefined, second: string | undefined) {
  if (first === undefined || second === undefined) return undefined;
  // PULL and REQUESTS give "PULL_REQUESTS", which lookUp finds in its singular.
  return lookUp(TOOL_OBJECTS, `${first}_${second}`);
}

/** Of several objects in a row the last counts: GET_CALENDAR_EVENT is about an event. */
function objectAfter(
  words: readonly string[],
  verbAt: number,
  isSkipped: (word: string) => boolean,
): ToolObject | undefined {
  let object: ToolObject | undefined;
  let otherWordSeen = false;
  for (let at = verbAt + 1; at < words.length; at += 1) {
    const word = words[at]!;
    // The pair goes first because PULL alone is no object.
    const pair = pairedObject(word, words[at + 1]);
    const found = pair ?? lookUp(TOOL_OBJECTS, word);
    if (found !== undefined) {
      object = found;
      if (pair !== undefined) at += 1;
    } else if (object !== undefined) {
      // Ends the row of objects: FETCH_MESSAGE_BY_THREAD_ID stops at BY and stays with the
      // message.
      return object;
    } else if (!isSkipped(word)) {
      // In GET_STARS_OF_REPOSITORIES the unknown STARS precedes OF, so the repositories are not
      // the object. MOVE_TO_FOLDER has no such word and still finds the folder.
      if (!TOOL_PREPOSITIONS.has(word)) otherWordSeen = true;
      else if (otherWordSeen) return undefined;
    }
  }
  return object;
}

function objectBefore(
  words: readonly string[],
  verbAt: number,
  isSkipped: (word: string) => boolean,
): ToolObject | undefined {
  // Only the nearest word that isn't skipped counts, as ROWS in ROWS_INSERT. If there is none, the
  // index -1 reads undefined.
  const at = words.findLastIndex((word, index) => index < verbAt && !isSkipped(word));
  const word = words[at];
  if (word === undefined) return undefined;
  return pairedObject(words[at - 1], word) ?? lookUp(TOOL_OBJECTS, word);
}

/** What a tool does to what, when its name says so: "SEND_A_MESSAGE", "issues_create". */
export function parseAction(words: readonly string[], appWord: string): ToolAction | undefined {
  const verbAt = words.findIndex((word) => lookUp(TOOL_VERBS, word) !== undefined);
  const verb = lookUp(TOOL_VERBS, words[verbAt] ?? "");
  if (verb === undefined) return undefined;
  const isSkipped = (word: string) => TOOL_FILLER_WORDS.has(word) || word === appWord;
  const object = objectAfter(words, verbAt, isSkipped) ?? objectBefore(words, verbAt, isSkipped);
  return object === undefined ? undefined : { verb, object };
}
