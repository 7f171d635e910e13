import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function AiDataSharingRoute() {
  return <PlainScreen title="AI data sharing" />;
}
