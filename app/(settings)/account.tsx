import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Account } = await import("#features/account/screen/account-screen.tsx");
  return Account;
});
