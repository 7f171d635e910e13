import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { BotModelScreen } =
    await import("#features/models/connections/picker/bot-model-screen.tsx");
  return BotModelScreen;
});
