import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function VoiceRoute() {
  return <PlainScreen title="Voice" />;
}
