import { ok, type Procedures, type Service, threadFor } from "../context.ts";

/** A new bot speaks first. */
export const onboarding = (service: Service) =>
  ({
    onboarding: {
      start({ input, context }) {
        const thread = threadFor(service, context, input);
        const { botId } = input;
        const userId = context.user.id;
        service.runner.start({ thread, botId, userId, text: "hello", trigger: "created" });
        return ok;
      },
      promptFocus({ input, context }) {
        const text = "What are you working on? I can start with that.";
        const thread = threadFor(service, context, input);
        service.threads.post(thread, {
          role: "bot",
          botId: input.botId,
          blocks: [{ kind: "text", text }],
        });
        return ok;
      },
    },
  }) satisfies Procedures;
