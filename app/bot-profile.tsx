import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { BotProfile } = await import("#features/models/bots/profile/bot-profile-screen.tsx");
  return BotProfile;
});
