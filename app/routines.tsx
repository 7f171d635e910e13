import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { Routines } = await import("#features/computer/routines/routines-screen.tsx");
  return Routines;
});
