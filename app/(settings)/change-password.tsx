export { ChangePasswordScreen as default } from "#ui/sign-in/change-password-screen.tsx";
