import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Computer } = await import("#features/computer/screen/computer-screen.tsx");
  return Computer;
});
