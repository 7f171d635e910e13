import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ArchivedBotsRoute() {
  return <PlainScreen title="Archived" />;
}
