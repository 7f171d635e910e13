/*
 * Scripts the chats in which a bot works with a helper, a background task, a cloud agent or
 * another bot. Each entry pairs a trigger word with a turn, whose steps are carried out in order
 * as they are yielded. `yield*` runs all the steps of a helper, while a plain `yield` hands over
 * one step and gets back a string, such as the id of the posted message. The entries that need a
 * second bot share one wrapper, which finds that bot before the script starts.
 */
import { randomUUID } from "node:crypto";
import type { BotRow } from "../../chats.ts";
import { event, receive, say, show, type Turn, useTool } from "../steps.ts";
import type { Trick } from "../trick.ts";
import type { Workplace } from "../workplace.ts";

/**
 * The colleague is looked up when the turn starts, not when the list below is built, so a bot that
 * **child** made a moment ago is found.
 */
const withColleague =
  (turn: (colleague: BotRow, place: Workplace) => Turn) => (place: Workplace) => {
    const colleague = place.colleague();
    // The script isn't started without a colleague, so the scripts can take its id and name apart
    // without a check.
    return colleague
      ? turn(colleague, place)
      : say("I'm the only bot here. Write **child** first.");
  };

function* comparePrices(): Turn {
  yield* useTool("web_search", "Searching the web", 5000);
  yield* say("The night train is cheapest: 59 euros.");
}

export const teamwork: Trick[] = [
  {
    word: "subagent",
    shows: "a helper that works for me",
    *turn() {
      // One agentId goes into the events and the final block, so that all of them speak of the
      // same helper.
      const agent = { agentId: randomUUID(), name: "Scout", task: "Find three quiet hotels" };
      const running = { ...agent, status: "running" };
      // `as const` keeps the status as the literal "completed". Without it the type would widen to
      // string, which is too loose for a typed block.
      const done = { ...agent, status: "completed", result: "Found three by the river." } as const;
      yield event("thread.subagent", running);
      yield event("thread.subagent", { ...running, progress: "Reading reviews" }, 1200);
      yield event("thread.subagent", done, 1800);
      // The worker's keep() stores nothing for the subagent events, so this block is what a later
      // read of the thread finds.
      yield show({ kind: "subagent", ...done });
      yield* say("Scout found three hotels by the river.");
    },
  },
  {
    word: "background",
    shows: "a task that goes on while we talk",
    *turn() {
      yield* say("I'll tell you when I have the prices.");
      // Calling comparePrices() only creates the generator. Its steps happen when the dispatched
      // run draws on them, and a generator runs once, so each turn needs a fresh call.
      yield { do: "dispatch", title: "Compare prices", turn: comparePrices(), wait: 200 };
    },
  },
  {
    word: "cloud",
    shows: "a coding agent that opens a pull request",
    *turn() {
      const agent = {
        agentId: randomUUID(),
        title: "Fix the date picker",
        url: "https://example.com/agents/1",
      };
      // The yield returns the id of the posted card. The event below must carry it, because keep()
      // looks the stored card up by messageId and would otherwise leave it at "running".
      const messageId = yield show({ kind: "cloud_agent", ...agent, status: "running" });
      const result = { branch: "date-picker", prUrl: "https://example.com/pull/1" };
      yield event(
        "thread.cloud_agent",
        { ...agent, ...result, messageId, status: "finished" },
        3000,
      );
      yield* say("The pull request is ready for you.");
    },
  },
  {
    word: "child",
    shows: "I create another bot",
    *turn(place) {
      // The bot is saved before its card is shown, so the botId on the card already leads to a
      // bot.
      const { id: botId, name, title } = place.addBot("Pip", "Recipes");
      yield show({ kind: "child_bot", botId, name, title, status: "created" });
      yield* say(`${name} takes care of recipes from now on.`);
    },
  },
  {
    word: "handoff",
    shows: "I hand over to another bot, best seen in a group",
    turn: withColleague(function* ({ id: toBotId, name }, { botId: fromBotId }) {
      yield show({ kind: "handoff", fromBotId, toBotId, text: `${name}, please book the table.` });
    }),
  },
  {
    word: "peer",
    shows: "I write to another bot and get an answer",
    turn: withColleague(function* ({ id, name }) {
      yield show({
        kind: "bot_message_sent",
        toBotId: id,
        toBotName: name,
        text: "Is Friday free?",
        intent: "question",
      });
      // Both sides of the talk are scripted here: no run is started for the colleague.
      yield receive({
        kind: "bot_message_received",
        fromBotId: id,
        fromBotName: name,
        text: "Yes, from noon.",
        intent: "result",
      });
      yield* say(`${name} says that Friday is free from noon.`);
    }),
  },
  {
    word: "haggle",
    shows: "a long talk between me and another bot",
    turn: withColleague(function* ({ id, name }) {
      // More messages than one page of a thread holds.
      for (let offer = 21; offer <= 40; offer++) {
        // Offers 21 to 40 make 20 rounds of two messages, so 40 cards come before the closing
        // text.
        const to = { toBotId: id, toBotName: name, text: `Will you take **${offer} euros**?` };
        // `wait` stands after the spread so that it wins over a wait the step may already have.
        yield { ...show({ kind: "bot_message_sent", ...to, intent: "question" }), wait: 60 };
        // The price falls as the offer rises: 21 is met with 59, 39 with 41, and at 40 both sides
        // agree.
        const text = offer < 40 ? `Not for less than ${80 - offer}.` : "Deal.";
        const from = { fromBotId: id, fromBotName: name, text };
        yield { ...receive({ kind: "bot_message_received", ...from, intent: "result" }), wait: 60 };
      }
      // Repeats the last offer of the loop, so the two numbers have to change together.
      yield* say(`${name} sells the bicycle for 40 euros.`);
    }),
  },
  {
    word: "channel",
    shows: "someone writes to me from a messenger",
    *turn() {
      yield receive({
        kind: "channel_message",
        provider: "slack",
        channelId: "general",
        fromAddress: "grace@example.com",
        fromLabel: "Grace",
        text: "When do we meet?",
      });
      yield* say("At ten, Grace.");
    },
  },
];
