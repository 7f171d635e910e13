import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { WalletSettings } = await import("#features/account/wallet/wallet-screen.tsx");
  return WalletSettings;
});
