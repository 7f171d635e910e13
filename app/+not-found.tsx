import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function NotFoundRoute() {
  return (
    <PlainScreen
      title="Page not found"
      status="This address leads nowhere."
      icon="compass-outline"
    />
  );
}
