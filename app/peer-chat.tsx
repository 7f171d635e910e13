import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { PeerChat } = await import("#features/thread/peer/peer-chat.tsx");
  return PeerChat;
});
