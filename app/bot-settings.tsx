import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function BotSettingsRoute() {
  return <PlainScreen title="Chat settings" />;
}
