import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function AccountRoute() {
  return <PlainScreen title="Account" />;
}
