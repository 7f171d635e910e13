import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function GroupSettingsRoute() {
  return <PlainScreen title="Group settings" />;
}
