import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function NewSpaceRoute() {
  return <PlainScreen title="New private space" />;
}
