import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

/** Nobody can write before the outbox is there, which takes what they send. */
export const LaterThread = laterInOwnSpace(
  async () => {
    const [{ ThreadRoute, warmUpThread }] = await Promise.all([
      import("./thread-route.tsx"),
      import("#client/outbox/retry-triggers.ts"),
    ]);
    warmUpThread();
    return ThreadRoute;
  },
  { outlivesSpace: true },
);
