import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ArtifactRoute() {
  return <PlainScreen title="Artifact" />;
}
