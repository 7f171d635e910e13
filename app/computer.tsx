import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { Computer } = await import("#features/computer/screen/computer-screen.tsx");
  return Computer;
});
