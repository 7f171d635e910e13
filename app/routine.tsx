import { laterInOwnSpace } from "#ui/frame/later-in-own-space.ts";

export default laterInOwnSpace(async () => {
  const { RoutineDetail } = await import("#features/computer/routines/routine-screen.tsx");
  return RoutineDetail;
});
