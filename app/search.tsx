import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function SearchRoute() {
  return <PlainScreen title="Search" />;
}
