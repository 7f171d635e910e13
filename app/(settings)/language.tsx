import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function LanguageRoute() {
  return <PlainScreen title="Language" />;
}
