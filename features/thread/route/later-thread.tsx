import { later } from "#ui/frame/later.tsx";

/** Nobody can write before the outbox is there, which takes what they send. */
export const LaterThread = later(async () => {
  const [{ ThreadRoute, warmUpThread }] = await Promise.all([
    import("./thread-route.tsx"),
    import("#client/outbox/retry-triggers.ts"),
  ]);
  warmUpThread();
  return ThreadRoute;
});
