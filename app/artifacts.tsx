import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ArtifactsRoute() {
  return <PlainScreen title="Artifacts" />;
}
