import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function MessagingRoute() {
  return <PlainScreen title="Messaging" />;
}
