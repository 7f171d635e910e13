import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ModelConnectionRoute() {
  return <PlainScreen title="Model" />;
}
