import { rpc } from "#client/api/rpc.ts";
import { loadSavedInbox } from "#client/saved/saved-inbox.ts";
import type { Bot } from "#contract/bots/bot.ts";
import type { Cell } from "../history/types.ts";

const savedFields = [
  "id",
  "name",
  "color",
  "avatarSet",
  "notifyOnFinish",
  "status",
  "threadId",
] as const;
/** The inbox's saved copy lacks them. */
const liveFields = ["autoSpeak", "voiceId"] as const;

/** What a chat needs to know of the bots of its space. */
export type RosterBot = Pick<Bot, (typeof savedFields)[number]> &
  Partial<Pick<Bot, (typeof liveFields)[number]>>;

const isSameBot = (one: RosterBot, other: RosterBot | undefined) =>
  other !== undefined &&
  [...savedFields, ...liveFields].every((field) => one[field] === other[field]);

/** The held list, unless something in it has changed: the bots are asked for after every run. */
export function retainUnchangedBotRoster(held: RosterBot[], answer: RosterBot[]): RosterBot[] {
  const isSame =
    held.length === answer.length && answer.every((bot, index) => isSameBot(bot, held[index]));
  return isSame ? held : answer;
}

export interface Roster {
  bots: Cell<RosterBot[]>;
  /** Resolves with the answer unless it came too late. Never fails. */
  load: (isCurrent: () => boolean) => Promise<RosterBot[] | undefined>;
}

/** Holds the bots of the space for one screen. */
export function createRoster(show: (bots: RosterBot[]) => void): Roster {
  const bots: Roster["bots"] = { current: [] };
  let started = 0;
  /** The latest request whose answer is shown; answers may come in another order. */
  let applied = 0;

  function hold(next: RosterBot[]) {
    bots.current = retainUnchangedBotRoster(bots.current, next);
    show(bots.current);
  }

  async function showSaved(isCurrent: () => boolean) {
    const saved = applied === 0 ? await loadSavedInbox() : null;
    if (saved && applied === 0 && bots.current.length === 0 && isCurrent()) hold(saved.bots);
  }

  return {
    bots,
    async load(isCurrent) {
      started += 1;
      const own = started;
      try {
        const answer = await rpc("bots/list");
        if (own < applied || !isCurrent()) return undefined;
        applied = own;
        hold(answer);
        return answer;
      } catch {
        await showSaved(isCurrent);
        return undefined;
      }
    },
  };
}
