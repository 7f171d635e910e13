import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function TeamConversationRoute() {
  return <PlainScreen title="Team conversation" />;
}
