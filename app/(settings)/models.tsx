import { later } from "#ui/frame/later.tsx";

export default later(async () => {
  const { Models } = await import("#features/models/connections/screen/models-screen.tsx");
  return Models;
});
