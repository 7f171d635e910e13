import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ImageRoute() {
  return <PlainScreen title="Image" />;
}
