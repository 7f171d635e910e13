import { reviseCards } from "../bot-cards.ts";
import { type Context, notFound, ok, type Procedures, type Service } from "../context.ts";

/** The `answerId` of a choice that was put aside. */
const DISMISSED = "_dismissed";

/** What the cards of a chat ask for by themselves, and not as the answer to a waiting run. */
export function cards(service: Service) {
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
  } satisfies Procedures;
}
