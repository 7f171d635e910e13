import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function BotProfileRoute() {
  return <PlainScreen title="Profile" />;
}
