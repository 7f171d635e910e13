export { LaterThread as default } from "#features/thread/route/later-thread.tsx";
