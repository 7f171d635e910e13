import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { BotSettingsScreen } =
    await import("#features/models/bots/settings/bot-settings-screen.tsx");
  return BotSettingsScreen;
});
