import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { BotSettingsScreen } =
    await import("#features/models/bots/settings/bot-settings-screen.tsx");
  return BotSettingsScreen;
});
