import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function IntegrationsRoute() {
  return <PlainScreen title="Integrations" />;
}
