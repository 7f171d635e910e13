/*
 * Fills a server with example spaces, bots, groups, conversations and routines. The shared space
 * is made by openServer, and a user's own one by welcome. Both use addExamples, which saves a bot
 * for each entry, posts its talk and adds its routine, and then addGroup, which needs the bots
 * that came out of it. After that, welcome picks bots by their place in the list to give them
 * more, so the order of the example lists matters.
 */
import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { ExternalConversation } from "#contract/bots/external-conversations.ts";
import type { Runner } from "./agent/runner.ts";
import { code, markdownTour, table } from "./agent/texts.ts";
import { addExampleContext } from "./bot-context.ts";
import type { BotRow, Chats, SpaceRow } from "./chats.ts";
import { addExampleArtifacts } from "./example-artifacts.ts";
import { newBot, newGroup } from "./new-chat.ts";
import { addExampleRoutines, addRoutine, type NewRoutine } from "./routines.ts";
import type { User } from "./sign-in/auth.ts";
import type { Store } from "./store.ts";
import type { Threads } from "./threads.ts";

/** Between them the examples wear every look of an avatar, and a photo. */
interface Example extends Pick<BotRow, "color" | "avatarSet"> {
  name: string;
  title: string;
  /**
   * A pinned example also gets the long made-up history in front of its talk.
   */
  pinned?: boolean;
  /**
   * Puts the bot into the section handed to addExamples. Where that is null, as in the shared
   * space, this has no effect.
   */
  section?: boolean;
  archived?: boolean;
  /** In turns, the last one by the bot. */
  talk: string[];
  routine?: NewRoutine;
  /**
   * The age of the first text of the talk. Those after it follow a minute apart.
   */
  hoursAgo: number;
}

/**
 * Read once, when the module loads, so a missing file stops the import and not a later welcome.
 */
const photo = readFileSync(join(import.meta.dirname, "example-photo.jpg"), "base64");

/**
 * The first three have parts to play in welcome: they form the group and are marked as read, the
 * first gets the routines and the context, and the second starts a run. A new entry belongs after
 * them.
 */
const personal: Example[] = [
  {
    name: "Ada",
    title: "Research",
    color: "#F97316",
    avatarSet: "tovela",
    pinned: true,
    talk: ["What can you do?", "A lot. Write **help** and I'll show you."],
    hoursAgo: 1,
  },
  {
    name: "Milo",
    title: "Travel",
    color: "#3EC5A8::shape_0",
    avatarSet: "library",
    talk: ["Three days in Lisbon, please", "Done. I left the second evening free."],
    hoursAgo: 5,
  },
  {
    name: "Nora",
    title: "Inbox and calendar",
    color: "#8B5CF6::shape_6",
    avatarSet: "organic",
    talk: ["Anything urgent today?", "Only the dentist at 15:00. The rest can wait."],
    hoursAgo: 26,
  },
  {
    name: "Otto",
    title: "Home",
    color: `data:image/jpeg;base64,${photo}`,
    avatarSet: "library",
    section: true,
    talk: ["Remind me to water the plants", "Every Tuesday and Friday at 8:00."],
    routine: {
      name: "Water the plants",
      prompt: "Remind me to water the plants.",
      crons: ["0 8 * * 2,5"],
    },
    hoursAgo: 75,
  },
  {
    name: "Vera",
    title: "Moving house",
    color: "#F97316::shape_4",
    archived: true,
    talk: ["The last box is unpacked", "Then my work is done. Enjoy the new place."],
    hoursAgo: 900,
  },
];

/**
 * The first two become the members of the group, so the archived one has to stay behind them.
 */
const studio: Example[] = [
  {
    name: "Iris",
    title: "Design reviews",
    color: "#D9508A",
    avatarSet: "organic",
    talk: ["Can you look at the new icons?", "They read well at 24 px. The bell is too thin."],
    hoursAgo: 3,
  },
  {
    name: "Rune",
    title: "Releases",
    color: "#3B82F6::shape_6",
    avatarSet: "library",
    talk: ["Is the build green?", "Green since 9:12. Two checks were slow."],
    hoursAgo: 20,
  },
  {
    name: "Hugo",
    title: "Last year's fair",
    color: "#3B82F6::shape_5",
    archived: true,
    talk: ["How many visitors did we have?", "412, and 60 of them asked for a demo."],
    hoursAgo: 2000,
  },
];

const hour = 3_600_000;

/** Fills a server so that a newcomer finds something alive. */
export function createSeed(
  store: Store,
  chats: Chats,
  threads: Threads,
  runner: Runner,
  history: number,
) {
  function addExamples(space: SpaceRow, examples: Example[], sectionId: string | null) {
    return examples.map((example, index) => {
      // The place in the list becomes the position. An archived example counts as archived from
      // this moment, however old its talk is.
      const bot = chats.bots.save({
        ...newBot(space.id, example.name),
        title: example.title,
        color: example.color,
        avatarSet: example.avatarSet,
        pinned: example.pinned ?? false,
        position: index,
        archivedAt: example.archived ? new Date().toISOString() : null,
        sectionId: example.section ? sectionId : null,
      });
      talk(bot, example);
      if (example.routine) addRoutine(store, bot.id, example.routine);
      return bot;
    });
  }

  function talk(bot: BotRow, { talk: texts, hoursAgo, pinned }: Example) {
    // The history has to be even in length. Roles go by the index over both lists together, so an
    // odd number would hand the user's first text to the bot.
    const past = Array.from({ length: pinned ? history : 0 }, (_, index) => pastText(index));
    for (const [index, text] of [...past, ...texts].entries()) {
      // Counts from the first text of the talk, with the history before it. With a history of 4
      // and an age of one hour, six texts lie 64, 63, 62, 61, 60 and 59 minutes back.
      const time = Date.now() - hoursAgo * hour + (index - past.length) * 60_000;
      threads.post(chats.threadOf(bot), {
        role: index % 2 === 0 ? "user" : "bot",
        botId: bot.id,
        blocks: [{ kind: "text", text }],
        createdAt: new Date(time).toISOString(),
      });
    }
  }

  function addGroup(space: SpaceRow, name: string, bots: BotRow[], pinned: boolean) {
    const botIds = bots.map(({ id }) => id);
    const group = newGroup(space.id, name, botIds);
    // The example bots take positions from 0 to 4 at most, so 10 is higher than any of theirs.
    chats.groups.save({ ...group, pinned, position: 10 });
    // The first bot speaks for the group, so the list of bots must not be empty.
    threads.post(chats.threadOf(group), {
      role: "bot",
      botId: bots[0]!.id,
      blocks: [{ kind: "text", text: "We are all here. What shall we plan?" }],
    });
  }

  return {
    /** The space that everybody shares. */
    openServer() {
      // A space without an owner is the sign that this has been done, so a restart adds nothing.
      if (chats.spaces.list().some(({ ownerId }) => ownerId === null)) return;
      const space = chats.addSpace("Studio", null);
      addGroup(space, "Launch", addExamples(space, studio, null).slice(0, 2), false);
    },
    // Looks for no earlier examples, unlike openServer, so it has to be called just once for each
    // user.
    welcome(user: User) {
      const space = chats.addSpace("Personal", user.id);
      const now = new Date().toISOString();
      const section = (name: string, position: number) =>
        chats.sections.save({
          id: randomUUID(),
          spaceId: space.id,
          name,
          position,
          createdAt: now,
          updatedAt: now,
        });
      // Saved before the bots, because the one with a section needs its id. The second section
      // stays empty.
      const home = section("Home", 0);
      section("Someday", 1);
      const bots = addExamples(space, personal, home.id);
      addGroup(space, "Weekend", bots.slice(0, 3), true);
      // Has to come before the run at the end, so that what the second bot writes then isn't
      // covered by this mark.
      for (const bot of bots.slice(0, 3)) threads.markRead(bot.threadId, user.id);
      const first = bots[0]!;
      // A talk ends with the bot's turn, so the last message is one that the newest run of a
      // routine can pass for having written.
      addExampleRoutines(store, first, threads.messagesOf(first.threadId).at(-1)?.id ?? null);
      addExampleContext(store, first);
      chats.externalConversations.save(exampleConversation(first));
      // Here threadOf is handed over without its object and also gets the index, so it must depend
      // neither on this nor on a second argument.
      addExampleArtifacts(store, bots.slice(0, 3).map(chats.threadOf));
      const asking = bots[1]!;
      const thread = chats.threadOf(asking);
      // Begins only when the other examples are in place. The run works in the thread of the
      // second bot, not in that of the first, which holds the long history.
      runner.start({ thread, botId: asking.id, userId: user.id, text: "ask", trigger: "created" });
    },
  };
}

/** A channel of a chat app, in which two programs post beside the people. */
const exampleConversation = (bot: BotRow): ExternalConversation => ({
  id: randomUUID(),
  spaceId: bot.spaceId,
  botId: bot.id,
  provider: "slack",
  displayName: "#releases",
  participantNames: ["Sam", "Noor"],
  teamChatAmbientEnabled: null,
  teamChatRules: null,
  automatedSenderPolicies: { builds: { name: "Build server", mode: "rollup", rollupHours: 12 } },
  automatedSenders: [
    { id: "builds", name: "Build server" },
    { id: "alerts", name: "Uptime alerts" },
  ],
  threadId: randomUUID(),
  preview: "",
  unread: false,
  updatedAt: bot.createdAt,
});

/**
 * Mixes short, long and formatted texts, so that a history shows messages of different heights and
 * kinds.
 */
const answers = [
  "Yes.",
  "That depends on how much time you have. A short walk along the river takes an hour.",
  markdownTour,
  "Done.",
  code,
  "1. Bread\n2. Milk\n3. A new lamp for the hall",
  table,
];

/** One of many messages, all different, in turns by the user and by the bot. */
function pastText(index: number): string {
  // Even places are the user's, in step with the roles that talk gives out. Numbers count from
  // one: index 0 is Question 1, and index 1 is Answer 2.
  if (index % 2 === 0) return `Question ${index + 1}`;
  // The shift halves the index, so that each answer takes the next of the seven texts: index 1
  // takes the first, 3 the second, 13 the last, and 15 the first again. The number in front keeps
  // repeated ones different.
  return `Answer ${index + 1}.\n\n${answers[(index >> 1) % answers.length]}`;
}
