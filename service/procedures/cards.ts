import { QUESTION_ANSWERED_ERROR } from "#shared/runs/send-errors.ts";
import { say } from "../agent/steps.ts";
import { reviseCards } from "../bot-cards.ts";
import { type Context, notFound, ok, type Procedures, refuse, type Service } from "../context.ts";

/** The `answerId` of a choice that was put aside. */
const DISMISSED = "_dismissed";

/** What the cards of a chat ask for by themselves, and not as the answer to a waiting run. */
export function cards(service: Service) {
  /** The call names no message, so it answers each open choice of the bot that it fits. */
  function answerChoices(context: Context, botId: string, answerId: string) {
    let wasAnswered = false;
    const answered = reviseCards(service, context, botId, (block) => {
      if (block.kind !== "choice") return block;
      const fits = answerId === DISMISSED || block.options.some(({ id }) => id === answerId);
      if (fits && block.answerId) wasAnswered = true;
      return fits && !block.answerId ? { ...block, answerId } : block;
    });
    return { answered, wasAnswered };
  }

  return {
    onboarding: {
      choose({ input: { botId, optionId }, context }) {
        const { answered, wasAnswered } = answerChoices(context, botId, optionId);
        if (answered.length === 0) {
          return wasAnswered ? refuse(QUESTION_ANSWERED_ERROR) : notFound("This question");
        }
        const userId = context.user.id;
        for (const thread of answered) {
          const turn = say("All right, I'll start with that.");
          service.runner.start({ thread, botId, userId, text: "", turn });
        }
        return ok;
      },
      dismissFocus({ input, context }) {
        answerChoices(context, input.botId, DISMISSED);
        return ok;
      },
    },
  } satisfies Procedures;
}
