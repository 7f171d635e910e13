import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { MessagingSettings } = await import("#features/account/messaging/messaging-screen.tsx");
  return MessagingSettings;
});
