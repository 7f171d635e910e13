import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { ChangePassword } = await import("#ui/sign-in/change-password-screen.tsx");
  return ChangePassword;
});
