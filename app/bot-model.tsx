import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { BotModelScreen } =
    await import("#features/models/connections/picker/bot-model-screen.tsx");
  return BotModelScreen;
});
