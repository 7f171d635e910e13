export { ThreadRoute as default } from "#features/thread/screen/thread-route.tsx";
