export { NotFoundScreen as default } from "#ui/frame/not-found-screen.tsx";
