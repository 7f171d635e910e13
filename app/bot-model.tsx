import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function BotModelRoute() {
  return <PlainScreen title="Model" />;
}
