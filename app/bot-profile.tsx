import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { BotProfile } = await import("#features/models/bots/profile/bot-profile-screen.tsx");
  return BotProfile;
});
