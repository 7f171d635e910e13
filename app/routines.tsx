import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Routines } = await import("#features/computer/routines/routines-screen.tsx");
  return Routines;
});
