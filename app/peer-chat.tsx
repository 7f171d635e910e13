import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { PeerChat } = await import("#features/thread/peer/peer-chat.tsx");
  return PeerChat;
});
