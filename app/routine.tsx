import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { RoutineDetail } = await import("#features/computer/routines/routine-screen.tsx");
  return RoutineDetail;
});
