export { ServerScreen as default } from "#ui/sign-in/server-screen.tsx";
