import { ORPCError } from "@orpc/server";
import { reviseCards, threadsOfBot } from "../bot-cards.ts";
import { type Context, notFound, ok, type Procedures, type Service } from "../context.ts";

/** The `answerId` of a choice that was put aside. */
const DISMISSED = "_dismissed";

/** What the cards of a chat ask for by themselves, and not as the answer to a waiting run. */
export function cards(service: Service) {
  const { chats, threads } = service;

  /** The call names no message, so it answers each open choice of the bot that it fits. */
  function answerChoices(context: Context, botId: string, answerId: string) {
    return reviseCards(service, context, botId, (block) => {
      if (block.kind !== "choice" || block.answerId) return block;
      const fits = answerId === DISMISSED || block.options.some(({ id }) => id === answerId);
      return fits ? { ...block, answerId } : block;
    });
  }

  return {
    onboarding: {
      choose: ({ input: { botId, optionId }, context }) =>
        answerChoices(context, botId, optionId) ? ok : notFound("This question"),
      dismissFocus({ input, context }) {
        answerChoices(context, input.botId, DISMISSED);
        return ok;
      },
    },
    bots: {
      /** The only versions that this server keeps are those in the cards that offer to undo. */
      restoreInstructions({ input: { botId, versionId, expectedInstructions }, context }) {
        const update = threadsOfBot(service, context, botId)
          .flatMap(({ id }) => threads.messagesOf(id))
          .flatMap(({ blocks }) => blocks)
          .map((block) => (block.kind === "ask" ? block.instructionUpdate : undefined))
          .find((each) => each?.botId === botId && each.undoVersionId === versionId);
        const bot = chats.bots.get(botId);
        if (!bot || !update) return notFound("This version");
        if (bot.instructions !== expectedInstructions) {
          throw new ORPCError("CONFLICT", { message: "The instructions have changed since." });
        }
        return chats.toBot(chats.bots.save({ ...bot, instructions: update.before }), context.user);
      },
    },
  } satisfies Procedures;
}
