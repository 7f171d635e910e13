export { LaterThread as default } from "#features/thread/screen/later-thread.tsx";
