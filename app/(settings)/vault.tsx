import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Vault } = await import("#features/account/vault/vault-screen.tsx");
  return Vault;
});
