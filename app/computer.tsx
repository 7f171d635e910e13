import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ComputerRoute() {
  return <PlainScreen title="Computer" />;
}
