import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function RoutinesRoute() {
  return <PlainScreen title="Routines" />;
}
