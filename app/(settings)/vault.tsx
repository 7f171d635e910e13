import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function VaultRoute() {
  return <PlainScreen title="Vault" />;
}
