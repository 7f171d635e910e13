import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function NewGroupRoute() {
  return <PlainScreen title="New group chat" />;
}
