import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { TeamConversationSettings } =
    await import("#features/account/messaging/team-conversation-screen.tsx");
  return TeamConversationSettings;
});
