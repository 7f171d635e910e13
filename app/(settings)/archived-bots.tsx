import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ArchivedBots } = await import("#features/account/archive/archived-bots-screen.tsx");
  return ArchivedBots;
});
