import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function SpaceRoute() {
  return <PlainScreen title="Space" />;
}
