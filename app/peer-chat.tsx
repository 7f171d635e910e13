import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function PeerChatRoute() {
  return <PlainScreen title="Thread" />;
}
