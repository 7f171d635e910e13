import { ok, type Procedures, type Service, threadFor } from "../context.ts";

/** A new bot speaks first. */
export const onboarding = (service: Service) =>
  ({
    onboarding: {
      // Answers after the greeting, since the app may ask for the focus prompt right away.
      async start({ input, context }) {
        const thread = threadFor(service, context, input);
        const { botId } = input;
        const userId = context.user.id;
        const greeting = { thread, botId, userId, text: "hello", trigger: "created" } as const;
        await service.runner.ended(service.runner.start(greeting));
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
