import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ChangePasswordScreen } = await import("#ui/sign-in/change-password-screen.tsx");
  return ChangePasswordScreen;
});
