import { PlainScreen } from "#ui/frame/plain-screen.tsx";

export default function WalletRoute() {
  return <PlainScreen title="Wallet" />;
}
