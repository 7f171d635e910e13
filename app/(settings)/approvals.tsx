import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ApprovalsRoute() {
  return <PlainScreen title="Rules" />;
}
