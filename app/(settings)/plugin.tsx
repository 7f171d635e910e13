import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function PluginRoute() {
  return <PlainScreen title="Plugin" />;
}
