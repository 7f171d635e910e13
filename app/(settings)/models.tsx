import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ModelsRoute() {
  return <PlainScreen title="Models" />;
}
