import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function ModelPickerRoute() {
  return <PlainScreen title="Model" />;
}
