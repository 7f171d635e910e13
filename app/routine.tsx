import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function RoutineRoute() {
  return <PlainScreen title="Routine" />;
}
